export { default as register } from "./register";
export * from "./track-native-app-sign-in";
export { default as trackSignIn } from "./track-sign-in";
export { default as update } from "./update";
