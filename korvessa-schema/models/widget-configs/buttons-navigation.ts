import navigationSchema from "korvessa-schema/models/widget-configs/navigation";
import { schema } from "korvessa-platform/schema/schema";
import {
  BUTTON_NAVIGATION_DECORATION_TYPES,
  BUTTON_NAVIGATION_GRAPHIC_SIZE_TYPES,
  BUTTON_NAVIGATION_LAYOUT_TYPES,
  BUTTON_NAVIGATION_SHAPE_TYPES,
} from "korvessa-utilities/constants/widgets";

/** A class of every button. */
const className = { type: String, optional: true } as const;

/** Navigation links as large buttons with graphics. */
const buttonsNavigationSchema = navigationSchema.extend(
  schema({
    layoutType: { ...className, defaultValue: BUTTON_NAVIGATION_LAYOUT_TYPES.CENTER },
    graphicSize: { ...className, defaultValue: BUTTON_NAVIGATION_GRAPHIC_SIZE_TYPES.ORIGINAL },
    graphicDecoration: { ...className, defaultValue: BUTTON_NAVIGATION_DECORATION_TYPES.NONE },
    buttonShape: { ...className, defaultValue: BUTTON_NAVIGATION_SHAPE_TYPES.CUSTOM },
    /** The buttons fill the window below the header. */
    enableHeightFix: { type: Boolean, optional: true, defaultValue: false },
  }),
);

export default buttonsNavigationSchema;
