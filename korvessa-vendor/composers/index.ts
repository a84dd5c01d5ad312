/** The composers from which screens are built; each adds one ability to a component. */
export { compose } from "./compose";
export type { Enhancer } from "./compose";
export { branch, renderComponent, renderNothing, toRenderProps } from "./rendering";
export { defaultProps, mapProps, renameProps, withProps } from "./props";
export { lifecycle, pure, shouldUpdate } from "./updates";
export type { Lifecycle } from "./updates";
export { withHandlers, withPropsOnChange, withState, withStateHandlers } from "./state";
export { getDisplayName, setDisplayName } from "./names";
