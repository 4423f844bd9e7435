interface Logo {
  logoType: 'normal' | 'add'
  logoPath: string
}

/** The logo that a form begins with: the one that is there. */
export const newLogo = (logoPath: string): Logo => ({ logoType: 'normal', logoPath })
