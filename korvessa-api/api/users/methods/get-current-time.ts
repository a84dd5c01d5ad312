import { ValidatedMethod } from "korvessa-platform/methods/validated-method";

/** The server's clock, in milliseconds. Anybody may look at it. */
export const getCurrentTime = new ValidatedMethod<unknown, number>({
  name: "users.getCurrentTime",
  validate: null,
  run: () => Date.now(),
});
