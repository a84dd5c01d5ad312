/*
 * Shows the look of the shared elements on one page: buttons, form fields, steps, overlays and
 * lists. The theme comes from the query string and the phone or desk layout from the window width;
 * both go into one context, from which the page's sheet and the kit's dress are made before the
 * first render. Each group of samples is its own component inside a titled section. The samples
 * hold fixed data, and the one piece of React state kept here is whether the dialog is open.
 */
import "korvessa-styles/base/index.css";
import { wrapper } from "korvessa-styles/styles/global/styles";
import { styleContextFor } from "korvessa-styles/styles/testing";
import { dressKit } from "korvessa-ui/components/shared/kit/dress-kit";
import { getCssStyles } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import { THEMES } from "korvessa-utilities/constants/themes";
import {
  Checkbox,
  DatePicker,
  Input,
  Modal,
  Notification,
  Popover,
  Radio,
  Rate,
  Select,
  Steps,
  Switch,
  Tabs,
} from "korvessa-vendor/antd";
import "korvessa-vendor/fontawesome-free/index.css";
import "korvessa-vendor/fonts/index.css";
import { useState } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";
import { createRoot } from "korvessa-vendor/react-dom/client";

/** The elements that all pages are made of, as the base sheet and the page's own sheet draw them: `?theme=BLUE_ROCK`. */
const asked = new URLSearchParams(location.search).get("theme");
/**
 * The asked name is compared with the values of THEMES, so a missing parameter (null) or an
 * unknown or differently cased name ends as GREENCON instead of reaching the style code.
 */
const theme = Object.values(THEMES).find((name) => name === asked) ?? "GREENCON";
/**
 * The width is read once while the page loads. A window of 599 pixels counts as mobile and one of
 * 600 does not; resizing across that border changes nothing in this context until a reload.
 */
const context = styleContextFor(undefined, { theme, isMobile: innerWidth < 600 });
getCssStyles({ jssStyles: wrapper(context), stylesId: "page", stylesVersion: 1 });

/**
 * Gives each group the same heading level and bottom margin, so that samples can be added without
 * repeating the frame.
 */
const Part = ({ title, children }: PropsWithChildren<Readonly<{ title: string }>>) => (
  <section className="l-mb-40">
    <h3>{title}</h3>
    {children}
  </section>
);

/**
 * The empty string stands for the button without a modifier. Labels are cut from these names in
 * Buttons, where the greedy pattern drops everything up to the last hyphen: "m-outline-danger"
 * becomes "danger", the same label as "m-danger", and "" falls back to "standard".
 */
const BUTTONS = ["", "m-secondary", "m-tertiary", "m-success", "m-danger", "m-outline-danger", "m-disabled"];
/**
 * Joined to BUTTONS in one list whose entries serve as React keys, so a name may stand in just one
 * of the two lists. "button--primary" is labelled "primary".
 */
const FORM_BUTTONS = ["button--primary", "button--secondary", "button--slate", "button--orange"];
/**
 * Shared by the select and the radio group of Form. Their default values, "ride" and "walk", must
 * be among these values for an option to be chosen at the start.
 */
const OPTIONS = [
  { value: "walk", label: "On foot" },
  { value: "ride", label: "By bicycle" },
];
/**
 * The first entry of a row is also its React key in Lists, so names must differ.
 */
const PEOPLE = [
  ["Ada Lovelace", "Analytical Engines", 12],
  ["Grace Hopper", "Compilers and Sons", 7],
];

/**
 * The first row is generated from the two lists of class names. The second is written by hand,
 * because sizes, icons, a link and a button without any class need their own markup; the icon
 * button has no text and gets its name from aria-label.
 */
function Buttons() {
  return (
    <Part title="Buttons">
      <p className="btn-controls">
        {[...BUTTONS, ...FORM_BUTTONS].map((look) => (
          <button key={look} type="button" className={`button ${look}`}>
            {look.replace(/.*-/, "") || "standard"}
          </button>
        ))}
      </p>
      <p className="btn-controls">
        <button type="button" className="button m-small">
          <i className="far fa-check" /> small
        </button>
        <button type="button" className="button m-xsmall">
          tiny
        </button>
        <button type="button" className="button m-outline m-icon-only" aria-label="Settings">
          <i className="far fa-cog" />
        </button>
        <a href="#there">A link</a>
        <button type="button">A bare button</button>
      </p>
    </Part>
  );
}

/**
 * Fields start from default values and keep their own state, so nothing here follows what is
 * typed. The error states are fixed markup, and noValidate keeps the browser's own messages from
 * mixing with them. The buttons are of type "button", so clicking them does not submit the form
 * and reload the page.
 */
function Form() {
  return (
    <Part title="Forms">
      <form noValidate>
        <label className="field">
          <span className="label">Your name</span>
          <Input placeholder="As on your badge" />
          <i className="help-text">Others see it</i>
        </label>
        <label className="field error">
          <span className="label">E-mail</span>
          <input className="input" defaultValue="nobody" />
          <i className="input-message">This is no e-mail address</i>
        </label>
        <div className="field">
          <Select aria-label="Way" defaultValue="ride" options={OPTIONS} />
        </div>
        <div className="field">
          <DatePicker />
        </div>
        <div className="field">
          <Checkbox defaultChecked>Tell me what is new</Checkbox>
        </div>
        <div className="field">
          <Radio.Group defaultValue="walk" options={OPTIONS} />
        </div>
        <div className="l-row">
          <Rate defaultValue={3} />
          <Switch aria-label="On" defaultChecked />
        </div>
        <div className="form-alert m-error">
          <p className="form-alert_message">The server has refused it</p>
        </div>
        <div className="form-actions">
          <button type="button" className="button">
            Save
          </button>
          <button type="button" className="button m-tertiary">
            Cancel
          </button>
        </div>
      </form>
    </Part>
  );
}

/**
 * Shows what lies over the page. The dialog follows isOpen: its button sets it to true, and
 * onCancel sets it back to false. The notice goes through a static call and needs no state; its
 * duration of 0 keeps it standing until it is closed, which leaves time to look at it. The popover
 * opens by click and handles its state itself.
 */
function Above() {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <Part title="Above the page">
      <p className="btn-controls">
        <button id="dialog" type="button" className="button m-secondary" onClick={() => setIsOpen(true)}>
          Dialog
        </button>
        <button
          id="notice"
          type="button"
          className="button m-secondary"
          onClick={() =>
            Notification.success({ title: "Saved", description: "Everybody sees it now", duration: 0 })
          }
        >
          Notice
        </button>
        <Popover trigger="click" content={<a href="#more">More about it</a>}>
          <button id="popover" type="button" className="button m-secondary">
            Popover
          </button>
        </Popover>
      </p>
      <Modal open={isOpen} title="Leave the session?" onCancel={() => setIsOpen(false)}>
        <p>Somebody else gets your seat.</p>
        <label className="field">
          <span className="label">Why?</span>
          <textarea className="input" />
        </label>
        <button type="button" className="button">
          Leave
        </button>
      </Modal>
    </Part>
  );
}

/**
 * The tabs have labels but no content, so they show the bar alone. The empty and loading states
 * stand beside the filled table at the same time, where a real list would show one of them.
 */
const Lists = () => (
  <Part title="Lists">
    <Tabs
      items={[
        { key: "all", label: "All" },
        { key: "mine", label: "Mine" },
      ]}
    />
    <table className="data-table flex-table-wrapper">
      <thead>
        <tr>
          <th>Name</th>
          <th>Company</th>
          <th className="t-align-right">Visits</th>
        </tr>
      </thead>
      <tbody>
        {PEOPLE.map(([name, company, visits]) => (
          <tr key={name}>
            <td>{name}</td>
            <td>{company}</td>
            <td className="t-align-right">{visits}</td>
          </tr>
        ))}
      </tbody>
    </table>
    <div className="is-empty">
      <i className="is-empty_icon fal fa-inbox" />
      <h5 className="is-empty_heading">No messages</h5>
      <p className="is-empty_text">Write the first one, and it will stand here.</p>
    </div>
    <div className="loading" role="status">
      <img src="/packages/korvessa-styles/images/loading.svg" alt="Loading" />
    </div>
  </Part>
);

// Takes the same context as the page's sheet, so both follow one theme and one width, and runs
// before the first render.
dressKit(context);
// The root element is created here, so the page that loads this script needs no container of its
// own. The inline styles use the variables --space-4, --space-5 and --quiet, which the loaded
// sheets have to define.
createRoot(document.body.appendChild(document.createElement("div"))).render(
  <main style={{ maxWidth: 720, margin: "0 auto", padding: "var(--space-5) var(--space-4)" }}>
    <h1>Meet everybody</h1>
    <h2>Three days, two halls</h2>
    <p>
      Whoever comes finds <a href="#people">the people</a> and the sessions that matter to them.{" "}
      <small style={{ color: "var(--quiet)" }}>Quiet texts say the rest.</small>
    </p>
    <Buttons />
    <Form />
    <Steps current={1} items={[{ title: "Sign up" }, { title: "Profile" }, { title: "Agenda" }]} />
    <Above />
    <Lists />
  </main>,
);
