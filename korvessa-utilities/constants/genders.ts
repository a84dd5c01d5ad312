/*
 * Holds the gender values that code shares, as the default export.
 */
import { table } from "./table";

const GENDERS = table({ MALE: "male", FEMALE: "female", OTHER: "other" });
export default GENDERS;
