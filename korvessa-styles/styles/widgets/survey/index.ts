/*
 * Joins the survey's default settings and sheets into one style module.
 */
import { styleModule } from "korvessa-styles/styles/style-module";
import * as defaults from "./default-settings";
import * as styles from "./styles";

export default styleModule(defaults, styles);
