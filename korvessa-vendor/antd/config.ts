import locale from "antd/locale/en_US.js";

export { ConfigProvider } from "antd";

/** The kit's texts. Node wraps the older build's export once more. */
export const enUS: typeof locale = Reflect.get(locale, "default") ?? locale;
