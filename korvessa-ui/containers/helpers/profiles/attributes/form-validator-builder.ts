import { getDynamicAttributesSchema } from "korvessa-collections/collections/mixins/has-custom-schema/helpers";
import { Schema } from "korvessa-platform/schema/schema";
import type { CommunityProps } from "korvessa-ui/containers/helpers/container";
import { buildSchemaValidator } from "korvessa-utilities/ui/forms/form";
import { omitBy } from "korvessa-vendor/lodash";

type Options<Props> = Readonly<{
  collectionName: string;
  /** The form's own fields. */
  schema: Schema<object>;
  /** The field that holds the values of the attributes; without it they stand beside the form's own. */
  key?: string;
  /** Nothing is checked while this answers true. */
  omitWhen?: (values: object, props: Props) => boolean;
  validateRequiredDynamicAttributes?: boolean;
}>;

/** Makes a form's validate function that knows the fields which the community has added to its records. */
export const formValidatorBuilder =
  <Props extends CommunityProps>({
    collectionName,
    schema,
    key,
    omitWhen = () => false,
    validateRequiredDynamicAttributes,
  }: Options<Props>) =>
  (values: object, props: Props): Record<string, unknown> => {
    if (omitWhen(values, props)) return {};
    const { communityId } = props;
    const added = getDynamicAttributesSchema({
      collectionName,
      communityId,
      validateRequiredDynamicAttributes,
    });
    const isOwn = (name: string): boolean => Object.hasOwn(schema.definition, name.split(".", 1)[0] ?? "");
    const further = key
      ? new Schema({ [key]: added })
      : new Schema(omitBy(added.definition, (_, name) => isOwn(name)));
    return buildSchemaValidator(schema.extend(further), true)(values);
  };
