/*
 * Draws the form in which a new member fills in their profile. It keeps no state of its own: the
 * values are changed through change, sent through submit, and the progress comes back as
 * submitting, submitFailed and error. The list of attributes serves twice, for the fields and for
 * the checks on their answers, so the two cannot drift apart. The browser's own validation is
 * switched off by noValidate.
 */
import { Button } from "korvessa-ui/components/forms/fields/button/button";
import { NameFields } from "korvessa-ui/components/people/edit/name-fields";
import { answerChecks } from "korvessa-ui/components/shared/attributes/answer-checks";
import { AttributeFields } from "korvessa-ui/components/shared/attributes/attribute-fields";
import FormAlert from "korvessa-ui/components/shared/form-alert";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { SyntheticEvent } from "korvessa-vendor/react";

/**
 * There is no submitSucceeded among these props: only a failure is reported here, and what follows
 * a success is up to the owner of the form.
 */
type Props = WidgetViewProps<"Registration"> &
  Pick<FormProps, "submitting" | "submitFailed" | "error" | "change"> &
  Readonly<{
    /** What the event lets its members say of themselves. */
    attributes?: readonly RecordIn<"profiles-attributes">[];
    /** Who was invited by their address alone has not said yet what they are called. */
    isNameless?: boolean;
    /**
     * Arrives ready to use as the handler of the form, unlike a handleSubmit that still has to be
     * given a function. The event is optional, so it can also be called from code.
     */
    submit: (event?: SyntheticEvent<HTMLElement>) => void;
  }>;

/** A new member tells the others who they are, before they look around. */
export const RegistrationWidget = styleNames()(
  ({
    attributes = [],
    isNameless,
    submit,
    submitting,
    change,
    styleName,
    tagName,
    submitFailed,
    error,
  }: Props) => (
    <WidgetFrame styleName={styleName} tagName={tagName} className="widget-registration">
      <form noValidate onSubmit={submit} aria-busy={submitting}>
        <p>Tell the others who you are. You can change this at any time.</p>
        <FormAlert submitFailed={submitFailed} error={error} />
        <div className="form-box">
          {isNameless && <NameFields />}
          <AttributeFields
            attributes={attributes}
            fieldClassName=""
            className="form-group"
            validations={answerChecks(attributes)}
            change={change}
          />
        </div>
        <div className="form-actions">
          <Button
            {...styleName("button", "l-w100")}
            isAppButton
            label="Go on"
            loading={submitting}
            disabled={submitting}
            data-cy="register"
          />
        </div>
      </form>
    </WidgetFrame>
  ),
);
