/** How a form sends the logo of a member: another one than was there goes along as a file. */
export const newLogo = (logoPath: string, { employeeLogo }: { employeeLogo: string }) => ({
  logoType: logoPath === employeeLogo ? ('normal' as const) : ('add' as const),
  logoPath,
})
