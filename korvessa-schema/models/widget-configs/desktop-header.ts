import navigationSchema from "korvessa-schema/models/widget-configs/navigation";
import { Id, schema } from "korvessa-platform/schema/schema";

/** The head of a site's pages: logo, navigation and account menu. */
const desktopHeaderSchema = navigationSchema.extend(
  schema({
    /** The links of the account menu belong to this id; no widget has it. */
    accountWidgetConfigId: { ...Id, optional: true },
    /** The link that groups the others of the account menu. */
    accountGroupNavLinkId: { ...Id, optional: true },
  }),
);

export default desktopHeaderSchema;
