export { createBrowserHistory, createHashHistory, createMemoryHistory, createPath, parsePath } from "history";
export type {
  BrowserHistory,
  HashHistory,
  History,
  Location,
  MemoryHistory,
  Path,
  To,
  Update,
} from "history";
