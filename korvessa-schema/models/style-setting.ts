import { type DocumentOf, type Schema, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import styleAttributes from "korvessa-schema/types/style-attributes";
import timestamps from "korvessa-schema/types/timestamps";
import validatedSchemaPick from "korvessa-utilities/common/validated-schema-pick";

export type StyleAttributes = DocumentOf<typeof styleAttributes>;

/** What all style settings have in common. */
const styleSettingSchema = schema(
  {
    /** What the setting styles: the whole community, or the widget whose type stands in it. */
    type: { type: String, max: 100 },
  },
  "everyone",
)
  .extend(timestamps)
  .extend(communityOwned());

export default styleSettingSchema;

/** The schema of the style properties that one kind of widget has. */
export const stylesWith = <Name extends keyof StyleAttributes>(
  properties: readonly Name[],
): Schema<Pick<StyleAttributes, Name>> => validatedSchemaPick(styleAttributes, properties);

/** Some widgets look the same on every device. */
type StylesOnly<Styles> = DocumentOf<typeof styleSettingSchema> & { styles?: Styles | undefined };

export type StyleSetting<Styles = StyleAttributes> = StylesOnly<Styles> & {
  /** On a phone these come before `styles`. */
  mobileStyles?: Styles | undefined;
};

/** The schema of the documents that hold what an administrator has set of these properties. */
export function createStyleSettingsSchema<Styles extends object>(
  styleSchema: Schema<Styles>,
): Schema<StyleSetting<Styles>>;
export function createStyleSettingsSchema(styleSchema: Schema<object>): Schema<object> {
  const styles = { type: styleSchema, optional: true } as const;
  return styleSettingSchema.extend(schema({ styles, mobileStyles: styles }));
}

/** The same for widgets that have no styles of their own for phones. */
export function createSharedStylesSchema<Styles extends object>(
  styleSchema: Schema<Styles>,
): Schema<StylesOnly<Styles>>;
export function createSharedStylesSchema(styleSchema: Schema<object>): Schema<object> {
  return styleSettingSchema.extend(schema({ styles: { type: styleSchema, optional: true } }));
}
