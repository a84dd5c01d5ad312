export {
  applyMiddleware,
  bindActionCreators,
  combineReducers,
  compose,
  legacy_createStore as createStore,
} from "redux";
export type { Action, Dispatch, Middleware, Reducer, Store, StoreEnhancer, UnknownAction } from "redux";
