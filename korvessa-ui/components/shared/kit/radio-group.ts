/*
 * Passes on the kit's radio group as a default export.
 */
import { Radio } from "korvessa-vendor/antd";

export default Radio.Group;
