/** What passes between a page and those who open it. */
export interface PageContract {
  /** Its arguments. They arrive from an address, so any of them may be missing. */
  arguments: object
  /** The ids of its title-bar buttons. */
  buttons: string
  /** The events that the opener sends to the page, and those that it sends back, each with what it carries. */
  hears: object
  tells: object
}

/** Every page of the app by its path. The app enters them by declaration merging. */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface Pages {}

type PageName = keyof Pages & string
export type PagePath = `/${PageName}`

type ContractOf<Path extends PagePath> = Path extends `/${infer Name extends PageName}`
  ? Pages[Name] & PageContract
  : never

export type ArgumentsOf<Path extends PagePath> = ContractOf<Path>['arguments']
export type ButtonsOf<Path extends PagePath> = ContractOf<Path>['buttons']
export type HearsOf<Path extends PagePath> = ContractOf<Path>['hears']
export type TellsOf<Path extends PagePath> = ContractOf<Path>['tells']

/** The pages that need no arguments to open. */
export type FreePath = {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  [Path in PagePath]: {} extends ArgumentsOf<Path> ? Path : never
}[PagePath]
