import type { AppCalls } from './app'
import type { LoginCalls } from './login'

/** Every call of the server. */
export interface Calls extends AppCalls, LoginCalls {}
export type Path = keyof Calls
export type Ask<P extends Path> = Calls[P]['ask']
export type Data<P extends Path> = Calls[P]['data']
