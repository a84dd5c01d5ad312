import { stringify } from "korvessa-platform/ejson";
import type { SheetDefinition } from "korvessa-styles/sheets/definition";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import { getCssStyles } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import type { Css } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { getDisplayName } from "korvessa-vendor/composers";
import { md5 } from "korvessa-vendor/js-md5";
import { isPlainObject, pick, pickBy } from "korvessa-vendor/lodash";
import { isValidElement } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";

type Terms = Readonly<Record<string, unknown>>;

type Options<Props> = Readonly<{
  /** The sheet's name: two components with one name share a sheet. */
  name: string;
  styles?: SheetDefinition | ((terms: Props) => SheetDefinition);
  /** What takes the place of the component's properties. */
  overrides?: Partial<Props> | ((props: Props) => Partial<Props> | undefined);
  /** The parts that are used. */
  pickOnly?: readonly string[];
}>;

/** What a sheet can be made from and told apart by: data, not functions, elements or records. */
const isData = (value: unknown): boolean =>
  typeof value !== "function" &&
  !isValidElement(value) &&
  (typeof value !== "object" || value === null || Array.isArray(value) || isPlainObject(value));

const termsText = (terms: Terms): string => stringify(pickBy(terms, isData));

/** What callers may hand in ready made. */
type Given = Readonly<{
  overridesTerms?: Terms | undefined;
  hasOverridesTerms?: boolean;
  stylesId?: string;
  styleTerms?: Terms;
  jssStyles?: SheetDefinition;
  filteredStyles?: SheetDefinition;
  css?: Css;
}>;

/** Gives any component a style sheet of its own: one for all instances, or one for each kind of properties. */
export function withJssStyles<Props extends object = object>(
  options: Options<Props>,
): Composer<Readonly<{ css: Css; styleName: StyleName }>, Props>;
export function withJssStyles({ name, styles = {}, overrides, pickOnly }: Options<Terms>) {
  return (View: ComponentType<object>): ComponentType<Given & Terms> => {
    if (!name) throw new Error('"withJssStyles" requires name to be passed.');
    const isStatic = typeof styles !== "function" || (overrides && typeof overrides !== "function");

    function cssFor(props: Given & Terms): Css {
      const {
        overridesTerms = typeof overrides === "function" ? overrides(props) : overrides,
        hasOverridesTerms = Boolean(overridesTerms),
        stylesId = isStatic
          ? name
          : md5(termsText(hasOverridesTerms && overridesTerms ? overridesTerms : props)),
      } = props;
      const definition = (): SheetDefinition => {
        const { styleTerms = hasOverridesTerms ? { ...props, ...overridesTerms } : props } = props;
        const { jssStyles = typeof styles === "function" ? styles(styleTerms) : styles } = props;
        return props.filteredStyles ?? (pickOnly ? pick(jssStyles, pickOnly) : jssStyles);
      };
      return getCssStyles({ jssStyles: definition, stylesId, stylesVersion: stylesId, scope: name });
    }

    const Styled = withElementQueries()(styleNames()(View));
    const WithJssStyles = (props: Given & Terms) => <Styled {...props} css={props.css ?? cssFor(props)} />;
    WithJssStyles.displayName = `withJssStyles(${getDisplayName(View)})`;
    return WithJssStyles;
  };
}
