// Says how large the kit's components are, without loading them.
export { SizeContextProvider } from "antd/es/config-provider/SizeContext.js";
