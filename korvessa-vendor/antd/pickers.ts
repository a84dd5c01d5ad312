import generateConfig from "@rc-component/picker/generate/moment";
import { DatePicker as Picker } from "antd";

const generate = () => Picker.generatePicker(generateConfig);

/** The kit's date picker, whose values are the program's own dates. */
export const DatePicker = /* @__PURE__ */ generate();
export const TimePicker = /* @__PURE__ */ (() => DatePicker.TimePicker)();
