/** The address of a picture that comes with the app, such as "/static/loadfail.png". */
export const assetUrl = (path: string) => import.meta.env.BASE_URL + path.replace(/^\/+/, '')
