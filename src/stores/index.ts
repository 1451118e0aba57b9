import { createPinia } from 'pinia'
import { persistence } from './persistence'

/** The app's shared state. Each store is kept on the device and is there again after a restart. */
export const stores = createPinia().use(persistence)
