import locale from "antd/locale/en_US.js";
import { defaultOf } from "korvessa-vendor/default-of";

export { ConfigProvider } from "antd";

/** The kit's texts. */
export const enUS = defaultOf(locale);
