/*
 * Shows shared components such as checkboxes, a picker, a menu and tabs under the style settings
 * of a widget. A community, a global style setting and a widget config are stored first, linked by
 * their ids. From these withWidgetData works out a style context for Page, which hands it to
 * Shared, where both the styles and the components' settings come from it.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import "korvessa-collections/collections/communities/communities";
import "korvessa-collections/collections/images";
import "korvessa-collections/collections/style-settings";
import "korvessa-collections/collections/widget-configs/widget-configs";
import { getCollection } from "korvessa-platform/collection/registry";
import button from "korvessa-styles/styles/shared/button";
import forms from "korvessa-styles/styles/shared/forms";
import modalOverlayMenu from "korvessa-styles/styles/shared/modal-overlay-menu";
import tabs from "korvessa-styles/styles/shared/tabs";
import { OrvaneButton } from "korvessa-ui/components/orvane-ui/button";
import { Checkbox } from "korvessa-ui/components/orvane-ui/checkbox";
import { AdvancedResponsePicker } from "korvessa-ui/components/shared/advanced-response-picker";
import type { PickerOption } from "korvessa-ui/components/shared/advanced-response-picker";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { ModalOverlayMenu } from "korvessa-ui/components/shared/modal-overlay-menu";
import { RoutedTabs } from "korvessa-ui/components/shared/routed-tabs";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import { withJssStyles } from "korvessa-ui/composers/with-jss-styles";
import { withWidgetData } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import type { StyledWidgetProps } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import type { StyleContext } from "korvessa-utilities/common/styles";
import { useState } from "korvessa-vendor/react";
import { createRoot } from "korvessa-vendor/react-dom/client";
import { Provider } from "korvessa-vendor/react-redux";

/** Shared components that no page shows yet, or that need a browser's own layout. The address names the theme. */
const theme = new URLSearchParams(location.search).get("theme");
const communityId = "styledCommunity23";

openCache();
/**
 * The document comes last in the spread, so its own fields win over the shared communityId and
 * updatedAt.
 */
const insert = (name: string, document: Readonly<{ _id: string; [field: string]: unknown }>): void =>
  getCollection(name).table.insert({ communityId, updatedAt: new Date(1), ...document });
// globalStyleSettingId has to equal the _id of the style setting below. The theme is stored as the
// address gives it, and is null when the address names none.
insert("communities", { _id: communityId, theme, globalStyleSettingId: "all" });
insert("styleSettings", { _id: "all", type: "Global", styles: {}, theme: {} });
// Page is rendered with this _id as its widgetConfigId.
insert("widgetConfigs", { _id: "root", widgetType: "Layouts" });

/**
 * The browser test counts on this order: after three named options Topic 16 is the twentieth. With
 * 43 in all, the list is too long to be in view at once. Telescopes and the topics have no colour,
 * unlike the first two.
 */
const OPTIONS: readonly PickerOption[] = [
  { key: "r", value: "Rockets", color: "#e5484d" },
  { key: "s", value: "Satellites", color: "#2185d0" },
  { key: "t", value: "Telescopes" },
  ...Array.from({ length: 40 }, (_, index) => ({ key: `${index}`, value: `Topic ${index}` })),
];

/**
 * Each tab repeats its property name as its key, so the two have to be renamed together.
 */
const TABS = {
  one: { key: "one", label: "Notes", component: () => <p>All that you have written down</p> },
  two: { key: "two", label: "Leads", component: () => <p>Whom you have met</p> },
};

/**
 * The style rule for .measured in Shared looks for "300px" as one of the space-separated words in
 * the element's min-width attribute. The text turns bold while that word is there and goes back to
 * normal when it is taken away, which makes the measured width visible to the test.
 */
const Measured = withElementQueries()(() => <p className="measured">Knows its own width</p>);

/**
 * The context is a prop, and the styles are computed from it, so Shared cannot be rendered before
 * the settings are known. The button styles are spread after container and would replace it if
 * they brought a key of that name.
 */
const Shared = withJssStyles<Readonly<{ context: StyleContext }>>({
  name: "Shared",
  styles: ({ context }) => ({
    container: {
      extend: [forms(context), modalOverlayMenu(context), tabs(context)],
      display: "grid",
      // As wide as the window lets it be, however wide the texts are in the machine's font.
      gridTemplateColumns: "minmax(0, 1fr)",
      gap: 20,
      maxWidth: 560,
      padding: 20,
      '& .measured[min-width~="300px"]': { fontWeight: 700 },
    },
    ...button(context),
  }),
})(({ styleName, context: { settings } }: Readonly<{ styleName: StyleName; context: StyleContext }>) => {
  // The picker holds no value of its own here: what it reports through onChange is copied into
  // this state and comes back as value. Rockets and Satellites are chosen at the start, so the
  // test expects them in front of what it adds.
  const [chosen, setChosen] = useState(OPTIONS.slice(0, 2));
  return (
    <div {...styleName("container")}>
      <div style={{ display: "flex", gap: 20, alignItems: "center" }}>
        <Checkbox settings={settings} checked text="News" helpText="Once a week" />
        <Checkbox settings={settings} checked disabled text="Terms" />
        <OrvaneButton settings={settings} text="Save" icon="far fa-save" />
        <ModalOverlayMenu>
          <AppLink className="modalOverlayMenu_item">Report</AppLink>
          <AppLink className="modalOverlayMenu_item">Copy</AppLink>
        </ModalOverlayMenu>
      </div>
      <AdvancedResponsePicker
        label="Interests"
        helpText="Others find you by them"
        allowNewOption
        options={OPTIONS}
        value={chosen}
        onChange={(next) => setChosen([...next])}
      />
      <RoutedTabs tabs={TABS} />
      <Measured />
    </div>
  );
});

/**
 * Until styleSettingsByType is there, only the empty frame is drawn, since Shared and its
 * checkboxes read the settings straight away.
 */
const Page = withWidgetData()(({ styleSettingsByType }: StyledWidgetProps) => (
  <div className="group-layout">{styleSettingsByType && <Shared context={styleSettingsByType} />}</div>
));
/**
 * The router draws nothing and is mounted beside Page, not around it, so the links and tabs in
 * Page get nothing from it through React's context. What both do share is the store.
 */
const Router = withAppRouter({ store })(() => null);

createRoot(document.body.appendChild(document.createElement("div"))).render(
  <Provider store={store}>
    <Router />
    <Page widgetConfigId="root" communityId={communityId} />
  </Provider>,
);
