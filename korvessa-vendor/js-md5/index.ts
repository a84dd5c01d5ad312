export { md5, md5 as default } from "js-md5";
