/** Hands a number to the phone, which offers to call it. */
export const makePhoneCall = (number: string) => location.assign(`tel:${number.replace(/[^\d+]/g, '')}`)
