export { thunk, withExtraArgument } from "redux-thunk";
export type { ThunkAction, ThunkDispatch, ThunkMiddleware } from "redux-thunk";
