export { default as byTaskId } from "./by-task-id";
