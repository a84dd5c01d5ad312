import type { saveForm } from "korvessa-ui/components/people/edit/helpers";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";

/** What the parts of the page on oneself are given. */
export type PartProps = Pick<Parameters<typeof saveForm>[2], "user" | "saveValues"> &
  Readonly<{
    profile: RecordIn<"people-profiles">;
    /** What the event lets its members say of themselves. */
    attributes: readonly RecordIn<"profiles-attributes">[];
    /** By which the others read it. */
    attributeWidgetConfigs?: readonly RecordIn<"widgetConfigs">[] | undefined;
    styleName: StyleName;
  }>;
