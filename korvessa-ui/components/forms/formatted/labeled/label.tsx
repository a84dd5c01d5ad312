/*
 * Draws the frame around a control and ties label, status and help text to it through ids made
 * from one `useId`. Form state turns into classes on the wrapper and into the message of
 * `FieldStatus`. The ids and ARIA attributes travel to the control through `Labelled`, and the
 * control has to put them on its element for the label to find it.
 */
import type { FormMeta } from "korvessa-ui/components/forms/field";
import { FieldStatus } from "korvessa-ui/components/forms/formatted/field-status";
import type { FieldStatusProps } from "korvessa-ui/components/forms/formatted/field-status";
import { Labelled } from "korvessa-ui/components/forms/labelling";
import { Icon } from "korvessa-ui/components/shared/icon";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import { isApp } from "korvessa-utilities/lib/app/is-app";
import { clsx } from "korvessa-vendor/clsx";
import { memo, useId } from "korvessa-vendor/react";
import type { ComponentType, MouseEvent, ReactNode } from "korvessa-vendor/react";

type WrapperProps = Readonly<{
  className: string;
  /**
   * Offered for a wrapper that is itself a label; the usual `Block` draws a div and leaves it out.
   */
  htmlFor?: string | undefined;
  onClick?: ((event: MouseEvent) => void) | undefined;
  "data-cy"?: string | undefined;
  children: ReactNode;
}>;

export type LabelProps = FormMeta &
  Omit<FieldStatusProps, "id"> &
  Pick<WrapperProps, "htmlFor" | "onClick" | "data-cy"> &
  Readonly<{
    labelText?: ReactNode;
    /** A label above a control that has a text of its own. */
    captionLabelText?: ReactNode;
    helpText?: ReactNode;
    className?: string | undefined;
    /**
     * Only adds the class "hide": the control stays in the page and keeps its state.
     */
    hidden?: boolean | undefined;
    /**
     * Only a class on the frame; the control is switched off by its own property.
     */
    disabled?: boolean | undefined;
    inline?: boolean | undefined;
    field?: boolean | undefined;
    showStatus?: boolean | undefined;
    iconElement?: ReactNode;
    isPreview?: boolean | undefined;
    /**
     * Replaces the outer element. It has to draw `children`, which hold the label, control and
     * messages, and should apply `className`, which carries the state.
     */
    WrapperComponent?: ComponentType<WrapperProps> | undefined;
    children?: ReactNode;
  }>;

const Block = ({ className, onClick, children, "data-cy": dataCy }: WrapperProps) => (
  <div className={className} onClick={onClick} data-cy={dataCy}>
    {children}
  </div>
);

/**
 * The id is what the control's `aria-describedby` points to, so it must stay on the element that
 * holds the text.
 */
const HelpText = ({
  id,
  isInApp,
  children,
}: Readonly<{ id: string; isInApp: boolean; children: ReactNode }>) => (
  <p id={id} className={isInApp ? "app-help-text m-field" : "help-text"}>
    {!isInApp && <Icon name="fal fa-question-circle" />} {children}
  </p>
);

/** The frame of a field: its label, its help text, and what is wrong with it. */
export const Label = withElementQueries({ rebuildPerInstance: true })(
  memo(function Label(props: LabelProps) {
    const { labelText, captionLabelText, helpText, className, hidden, disabled, children, htmlFor } = props;
    const { touched = false, dirty = false, valid = false, invalid = false, iconElement } = props;
    const { inline, field = true, showStatus = true, isPreview = false, onClick } = props;
    const { WrapperComponent: Wrapper = Block } = props;
    // Unique for each frame, so two fields of the same name on one page do not share a label or a
    // status.
    const id = useId();
    // The label text goes first, then the caption. With neither, no label is drawn and
    // `aria-labelledby` is left out too.
    const text = labelText || captionLabelText;
    // The condition under which `FieldStatus` shows an error, so a field nobody has touched is not
    // marked wrong.
    const isWrong = touched && invalid;
    // A wrong field with help text is described by both, status first. `clsx` gives "" when
    // neither applies, which becomes undefined so that no empty attribute is written.
    // `aria-invalid` is likewise left out rather than false.
    const labelling = {
      id: `${id}control`,
      "aria-labelledby": text ? `${id}label` : undefined,
      "aria-describedby": clsx(isWrong && `${id}status`, helpText && `${id}help`) || undefined,
      "aria-invalid": isWrong || undefined,
    };
    // A given `htmlFor` takes the place of the generated control id in the label. `FieldStatus`
    // gets its `id` after the spread props, so nothing in them can break the link from
    // `aria-describedby`.
    return (
      <Wrapper
        className={clsx(className, {
          field,
          inline,
          disabled,
          "with-icon": iconElement,
          "m-caption": captionLabelText,
          success: touched && valid,
          error: isWrong,
          hide: hidden,
        })}
        htmlFor={htmlFor}
        onClick={onClick}
        data-cy={props["data-cy"]}
      >
        {text && (
          <span className={clsx("label", { dirty })} data-cy="field-label">
            <label id={labelling["aria-labelledby"]} htmlFor={htmlFor ?? labelling.id}>
              {text}
            </label>
            {dirty && <Icon name="label-edit far fa-pen" />}
          </span>
        )}
        <Labelled value={labelling}>{children}</Labelled>
        {iconElement}
        {showStatus && <FieldStatus {...props} id={`${id}status`} />}
        {helpText && (
          <HelpText id={`${id}help`} isInApp={isApp || isPreview}>
            {helpText}
          </HelpText>
        )}
      </Wrapper>
    );
  }),
);

export default Label;
