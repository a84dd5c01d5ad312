/*
 * Draws one form with the controls of the form kit and prints its current values as JSON below
 * them. Bare controls are first given a label by `framed`; they and the labelled ones are then
 * bound by `Field` to a name under `all`. Controls that are no form fields, such as the action
 * button and the template list, write to the same branch through `change`. The style context is
 * made once while the module loads and is used by the styles of the page around the form.
 */
import store from "imports/ui/store";
import { CampaignTemplatesList } from "korvessa-ui/components/communication/campaign-templates-list/campaign-templates-list";
import { Field } from "korvessa-ui/components/forms/field";
import {
  AdvancedRadioGroup,
  BooleanField,
  Code,
  DropdownButton,
  IconPicker,
  Size,
} from "korvessa-ui/components/forms/fields";
import type { AdvancedSelectProps } from "korvessa-ui/components/forms/fields/advanced-select/advanced-select";
import { EntitySelectComponent } from "korvessa-ui/components/forms/fields/entity-select/entity-select";
import { Switch } from "korvessa-ui/components/forms/fields/switch";
import { adapter } from "korvessa-ui/components/forms/formatted/adapter";
import { ButtonBar } from "korvessa-ui/components/forms/formatted/labeled/button-bar";
import { LabeledCheckbox } from "korvessa-ui/components/forms/formatted/labeled/checkbox";
import { Label } from "korvessa-ui/components/forms/formatted/labeled/label";
import { LabeledNumber } from "korvessa-ui/components/forms/formatted/labeled/number";
import { LabeledPassword } from "korvessa-ui/components/forms/formatted/labeled/password";
import { Rating } from "korvessa-ui/components/forms/formatted/labeled/rating";
import { LabeledAdvancedSelect as LabeledSelect } from "korvessa-ui/components/forms/formatted/labeled/advanced-select";
import { LabeledText } from "korvessa-ui/components/forms/formatted/labeled/text";
import { LabeledTextArea } from "korvessa-ui/components/forms/formatted/labeled/text-area";
import { Url } from "korvessa-ui/components/forms/formatted/labeled/url";
import { MultiChoice } from "korvessa-ui/components/forms/formatted/plain/multi-choice";
import { ColorPicker } from "korvessa-ui/components/forms/vendor/color-picker";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import { withReduxForm } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withJssStyles } from "korvessa-ui/composers/with-jss-styles";
import { useFormValue } from "korvessa-ui/hooks/use-form-value";
import { fontOf } from "korvessa-styles/styles/building-blocks";
import forms from "korvessa-styles/styles/shared/forms";
import button from "korvessa-styles/styles/shared/button";
import { styleContextFor } from "korvessa-styles/styles/testing";
import { backgroundUnder, smartColor } from "korvessa-styles/styles/utils/helpers";
import { useState } from "korvessa-vendor/react";
import type { ComponentProps, ComponentType } from "korvessa-vendor/react";
import { createRoot } from "korvessa-vendor/react-dom/client";
import { Provider } from "korvessa-vendor/react-redux";

/** Every field of the form kit on one page. */
const framed = <Props extends object>(Control: ComponentType<Props>) =>
  adapter<Props>(({ label, input }) => (
    <Label {...label}>
      <Control {...input} />
    </Label>
  ));

/**
 * These controls bring no label of their own, so `framed` puts each into a `Label` and passes it
 * the field's input. The results are made once, outside of any drawing: a component created anew
 * on each drawing would be a new type to React, which would then discard the control together with
 * its focus and state.
 */
const LabeledBoolean = framed(BooleanField);
const LabeledSwitch = framed(Switch);
const LabeledRadios = framed(AdvancedRadioGroup);
const LabeledIcon = framed(IconPicker);
const LabeledSize = framed(Size);
const LabeledCode = framed(Code);

/**
 * The key is what the form stores and the text is what is shown, so choosing "Green" stores
 * "green". The last entry is a group: it has a title and options of its own beneath it.
 */
const COLORS = [
  { key: "red", text: "Red" },
  { key: "green", text: "Green" },
  { key: "cold", title: "Cold ones", children: [{ key: "blue", text: "Blue" }] },
];

/**
 * Here the shown text is called `value`, but the stored answers are the keys, as in `["walk",
 * "ride"]`.
 */
const ANSWERS = [
  { key: "walk", value: "On foot" },
  { key: "ride", value: "By bicycle" },
  { key: "sail", value: "By boat" },
];

const TEMPLATES = [
  { _id: "thanks", name: "Thank you for coming" },
  { _id: "welcome", name: "Welcome", isSystem: true },
];

/** A select of records that makes a new one of the text that has found nothing. */
function RoomSelect({ value, onChange }: Pick<AdvancedSelectProps, "value" | "onChange">) {
  // New rooms live in this component's state only and are gone once it is taken off the page.
  const [rooms, setRooms] = useState(["Great Hall", "Boathouse"]);
  // The search text goes up from the select and comes back to it as the last query, the one for
  // which a new record can be offered.
  const [typed, setTyped] = useState("");
  // Gives back a handler for the name and does nothing until that handler is called.
  const add = (name: string) => () => {
    // The room joins the list and is chosen in the same step, so the new value has an entry to be
    // shown by. Its name also serves as its id: adding "Attic" stores "Attic".
    setRooms([...rooms, name]);
    onChange?.(name);
  };
  return (
    <EntitySelectComponent
      placeholder="Choose a room"
      foundEntities={rooms.map((name) => ({ _id: name, name }))}
      lastSearchQuery={typed}
      onSelectSearch={setTyped}
      value={value}
      onChange={onChange}
      buildHandleAddNew={add}
    />
  );
}

const LabeledRoom = framed(RoomSelect);

/**
 * Refuses only null, undefined and an empty string. The answers `false` and 0 count as given, so
 * "no" satisfies a required field. Undefined as the result means that nothing is wrong.
 */
const required = (value: unknown) => (value == null || value === "" ? "Required" : undefined);

/**
 * Prints the whole branch `all`, to which every field name on this page belongs. A field named
 * outside of it would not appear.
 */
const Values = () => <pre id="values">{JSON.stringify(useFormValue("all"), null, 1)}</pre>;

/**
 * The mere presence of `dark` in the address decides, whatever its value.
 */
const context = styleContextFor(undefined, {
  theme: new URLSearchParams(location.search).has("dark") ? "BLUE_ROCK" : "GREENCON",
});

/**
 * The browser's own validation is switched off, so that `required` and the form library decide
 * what is wrong. Even a form without mistakes is refused, because the submit handler always
 * rejects; the values therefore stay on the page after Save. The order of the fields matters to
 * anyone who walks through them with Tab: inserting one shifts the target of all later keys. Of
 * the three colour pickers only the first writes to the form, and `all.color` stays absent until
 * it is used.
 */
const Fields = withReduxForm({ form: "trial" })(
  ({ handleSubmit, change, dispatch, submitting, dirty, reset, error }: FormProps) => (
    <form noValidate onSubmit={handleSubmit(() => Promise.reject(new Error("Nobody takes this form")))}>
      <p role="alert">{error}</p>
      <Field
        name="all.text"
        component={LabeledText}
        label="Text"
        validate={required}
        helpText="As on your badge"
        icon="user"
      />
      <Field name="all.area" component={LabeledTextArea} label="Longer text" validate={required} />
      <Field name="all.password" component={LabeledPassword} label="Password" />
      <Field
        name="all.number"
        component={LabeledNumber}
        label="Number from 10 to 99"
        field={{ min: 10, max: 99 }}
      />
      <Field
        name="all.select"
        component={LabeledSelect}
        label="Colour"
        validate={required}
        field={{ options: COLORS, placeholder: "Choose one", includeBlank: true, showSearch: true }}
      />
      <Field
        name="all.many"
        component={LabeledSelect}
        label="Several colours"
        field={{ options: COLORS, mode: "multiple" }}
      />
      <Field
        name="all.font"
        component={LabeledSelect}
        label="Font"
        field={{ options: [{ key: '"Open Sans"', text: "Open Sans" }], mode: "combobox", hideQuotes: true }}
      />
      <Field name="all.url" component={Url} label="Address" placeholder="example.com" />
      <Field name="all.checked" component={LabeledCheckbox} label="Remind me" helpText="An hour before" />
      <Field name="all.switched" component={LabeledSwitch} label="Switch" />
      <Field name="all.boolean" component={LabeledBoolean} label="Yes or no" validate={required} />
      <Field name="all.other" component={LabeledBoolean} label="And this" />
      <Field
        name="all.radio"
        component={LabeledRadios}
        label="Size"
        field={{
          optionType: "button",
          options: [
            { name: "Small", value: 1 },
            { name: "Large", value: 2 },
          ],
        }}
      />
      <Field name="all.rating" component={Rating} label="Rating" />
      <Field name="all.icon" component={LabeledIcon} label="Icon" />
      <Field name="all.size" component={LabeledSize} label="Length" />
      <Field name="all.code" component={LabeledCode} label="Code" />
      <Field name="all.answers" component={MultiChoice} field={{ options: ANSWERS, allowMultiple: true }} />
      <DropdownButton
        title="Do it"
        additionalActions={["Do it twice", "Delete"]}
        actionsAskConfirmation={["Delete"]}
        dispatch={dispatch}
        onClick={(action) => change("all.action", action)}
      />
      <Field name="all.room" component={LabeledRoom} label="Room" />
      <Label labelText="Message">
        <CampaignTemplatesList
          campaignTemplates={TEMPLATES}
          placeHolder="Begin with a template"
          onCampaignTemplateSelected={(id, name) => change("all.template", `${id}: ${name}`)}
        />
      </Label>
      <ColorPicker value="#2185d0" onChange={({ hex }) => change("all.color", hex)} />
      <ColorPicker type="Chrome" value="#2185d0" />
      <ColorPicker type="Hue" value="#2185d0" height={14} />
      <ButtonBar submitButtonLoading={submitting} canSave={dirty} onCancel={reset} />
      <Values />
    </form>
  ),
);

/**
 * `styleName` is called with the name of a style and gives back the properties to spread on the
 * element.
 */
type Styled = ComponentProps<"div"> & Readonly<{ styleName: StyleName }>;

/**
 * Within the container later entries win: a background from the extended form styles gives way to
 * the one set here, and `color` stands last so that the font settings cannot replace it. The
 * button styles stand beside the container as rules of their own. The form starts with the number
 * 12 and with the switch given as the string "true", which the switch has to read as on; toggling
 * it then stores a real `false`.
 */
const Page = withJssStyles({
  name: "FormsTrial",
  styles: {
    container: {
      extend: [forms(context)],
      maxWidth: 480,
      margin: "auto",
      padding: 20,
      background: backgroundUnder(context),
      ...fontOf(context.settings),
      color: smartColor(context),
    },
    ...button(context),
  },
})(({ styleName }: Styled) => (
  <div {...styleName("container")}>
    <Fields initialValues={{ all: { number: 12, switched: "true" } }} />
  </div>
));

// The root element is created here, so the page's markup does not have to provide one.
createRoot(document.body.appendChild(document.createElement("div"))).render(
  <Provider store={store}>
    <Page />
  </Provider>,
);
// Loaded apart from the rest and not awaited: the form is drawn without waiting for the icons.
void import("korvessa-vendor/fontawesome-free/index.css");
