import { mapProps } from "korvessa-vendor/composers";

/** A composer step that hands on what the function makes of the properties, in place of those received. */
export default mapProps;
