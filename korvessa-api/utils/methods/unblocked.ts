import type { MethodMixin } from "korvessa-platform/methods/validated-method";

/** Lets the client's next calls begin at once. */
const unblocked: MethodMixin = ({ run, ...options }) => ({
  ...options,
  run(argument, ...more) {
    this.unblock();
    return run?.call(this, argument, ...more);
  },
});

export default unblocked;
