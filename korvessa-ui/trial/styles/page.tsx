/*
 * Fills the client's collections with a made-up community, its style settings and its widget
 * configs, and then draws widgets that find their data there by id. The records have to be in
 * place before the drawing at the end, which happens in one go and is timed. Root hands the page's
 * style context down, from which Kit dresses the shared sheets and the component kit. The address
 * decides what is drawn: two texts, a single hero with the kit, or many heroes alone.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import "korvessa-collections/collections/communities/communities";
import "korvessa-collections/collections/images";
import "korvessa-collections/collections/style-settings";
import "korvessa-collections/collections/widget-configs/widget-configs";
import { getCollection } from "korvessa-platform/collection/registry";
import button from "korvessa-styles/styles/shared/button";
import { cards } from "korvessa-styles/styles/shared/cards";
import { emptyState } from "korvessa-styles/styles/shared/empty-state";
import forms from "korvessa-styles/styles/shared/forms";
import heading from "korvessa-styles/styles/shared/heading";
import { pollCardStyles } from "korvessa-styles/styles/shared/poll-card";
import { rteTextStyles } from "korvessa-styles/styles/shared/rte-text";
import tabs from "korvessa-styles/styles/shared/tabs";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import { withJssStyles } from "korvessa-ui/composers/with-jss-styles";
import { withWidgetData } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import type { StyledWidgetProps } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import Text from "korvessa-ui/containers/widgets/text/text";
import { compose } from "korvessa-ui/util/compose/composer";
import type { StyleContext } from "korvessa-utilities/common/styles";
import { Input, Notification, Popover, Tabs } from "korvessa-vendor/antd";
import { createContext, Suspense, useContext, useEffect } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";
import { flushSync } from "korvessa-vendor/react-dom";
import { createRoot } from "korvessa-vendor/react-dom/client";
import { Provider } from "korvessa-vendor/react-redux";

/**
 * One page with the shared sheets and a hero, or with many heroes. The address names the theme and how many. A `text` in
 * it is shown instead, in a widget that follows the page, and in another with a `ground` of its own.
 */
const asked = new URLSearchParams(location.search);
const communityId = "styledCommunity23";
const updatedAt = new Date(1);
/**
 * One hero unless the address says otherwise. Only exactly one brings the kit along.
 */
const many = Number(asked.get("heroes") ?? 1);

openCache();
/**
 * Gives each record the community and one fixed date. The record's own fields come last and would
 * win over both.
 */
const insert = (name: string, document: Readonly<{ _id: string; [field: string]: unknown }>): void =>
  getCollection(name).table.insert({ communityId, updatedAt, ...document });
store.dispatch({ type: "AUTH_SET_SCOPE", payload: { communityId } });
// The setting named here is inserted next, under the id "all". Without a theme in the address the
// field is null.
insert("communities", { _id: communityId, theme: asked.get("theme"), globalStyleSettingId: "all" });
insert("styleSettings", { _id: "all", type: "Global", styles: {}, theme: {} });
insert("widgetConfigs", { _id: "root", widgetType: "Layouts" });
// One row and one group for six heroes, named after the first of them: 8 heroes make group0 and
// group6.
for (let group = 0; group < many; group += 6) {
  insert("styleSettings", { _id: `around${group}`, type: "GroupWidget", styles: { alignment: "center" } });
  insert("widgetConfigs", { _id: `row${group}`, widgetType: "GroupColumns" });
  insert("widgetConfigs", {
    _id: `group${group}`,
    widgetType: "Group",
    parentId: `row${group}`,
    styleSettingId: `around${group}`,
  });
}
for (let index = 0; index < many; index++) {
  // Each hero has a height of its own, 300px, 301px and so on, so no two of them share the same
  // style values.
  insert("styleSettings", {
    _id: `style${index}`,
    type: "HeroWidget",
    styles: { minHeight: `${300 + index}px` },
  });
  insert("widgetConfigs", {
    _id: `hero${index}`,
    widgetType: "Hero",
    parentId: `group${index - (index % 6)}`,
    styleSettingId: `style${index}`,
  });
}
const text = asked.get("text");
// The base sheet comes along only when there is a text. Nobody waits for it, so the text may be
// drawn before it arrives.
if (text) void import("korvessa-styles/base/index.css");
for (const [_id, backgroundColor] of [
  ["plain", undefined],
  ["onGround", asked.get("ground")],
] as const) {
  // Setting and config can have the same id, as they are in different collections. Both records
  // are also made when no text is asked for, but then nothing draws them.
  insert("styleSettings", { _id, type: "TextWidget", styles: { backgroundColor } });
  insert("widgetConfigs", { _id, widgetType: "Text", parentId: "root", styleSettingId: _id, value: text });
}

/**
 * Kit is no widget and gets no style settings as props, so Root passes its own on through this
 * context.
 */
const PageStyle = createContext<StyleContext | undefined>(undefined);

const Root = compose(
  withWidgetData(),
  withElementQueries(),
)(({ styleSettingsByType, children }: PropsWithChildren<StyledWidgetProps>) => (
  <PageStyle value={styleSettingsByType}>
    <div className="group-layout">{children}</div>
  </PageStyle>
));

const Hero = compose(
  withWidgetData(),
  styleNames(),
)(({ styleName }: StyledWidgetProps & Readonly<{ styleName: StyleName }>) => (
  <section {...styleName("section", "m-large")}>
    <div {...styleName("container")}>
      <h1 {...styleName("title")}>Meet everybody</h1>
      <p {...styleName("headline")}>Three days, two halls, one app</p>
      <a {...styleName("action", "button")} href="#agenda">
        See the agenda
      </a>
    </div>
  </section>
));

const Shared = withJssStyles<Readonly<{ context: StyleContext }>>({
  name: "Shared",
  // The five sheets are merged into the one class of the container and reach the plain class names
  // and tags within it. Empty state and button are spread as classes of their own, to be asked for
  // by styleName; should names coincide, the later one wins.
  styles: ({ context }) => ({
    container: {
      extend: [heading(context), cards(context), tabs(context), forms(context), rteTextStyles(context)],
      padding: 20,
    },
    poll: pollCardStyles(context),
    ...emptyState(context),
    ...button(context),
  }),
})(({ styleName }: Readonly<{ styleName: StyleName }>) => (
  <div {...styleName("container")}>
    <h2>People</h2>
    <Tabs
      items={[
        { key: "all", label: "All", children: <p className="normal-paragraph-node">Everybody who comes</p> },
        { key: "speakers", label: "Speakers" },
      ]}
    />
    <a className="flexcard m-link" href="#ada">
      <h3 className="flexcard_title">Ada Lovelace</h3>
      Analytical Engines
    </a>
    <h4>Say something</h4>
    <label className="field error">
      <span className="label">Your name</span>
      <Input />
      <i className="input-message">Please fill this in</i>
    </label>
    <div {...styleName("poll")}>
      <p className="poll_title">Was it good?</p>
      <p className="poll_actions">
        <button type="button" {...styleName("button")}>
          Vote
        </button>
        <button type="button" {...styleName("button", "m-outline m-small")}>
          Later
        </button>
      </p>
    </div>
    <div {...styleName("emptyState", "m-filled")}>
      <h5 className="emptyState_heading">No messages</h5>
      <p className="emptyState_text">Write the first one</p>
    </div>
    <Popover open placement="bottom" content={<span>More about it</span>}>
      <span id="more">More</span>
    </Popover>
  </div>
));

function Kit() {
  const context = useContext(PageStyle);
  // Runs once, after the first drawing. A duration of 0 keeps the notice open until it is closed,
  // so its look can be examined at leisure.
  useEffect(() => {
    const description = <a href="#notice">A notice</a>;
    Notification.open({ key: "notice", title: "Saved", description, duration: 0 });
  }, []);
  // Has to stay below the hooks, which must run in the same order at each drawing.
  return context ? <Shared context={context} /> : null;
}

/**
 * There is no fallback: should one of the texts have to wait for something, the button is not to
 * be seen either until it is ready.
 */
const Texts = () => (
  <Suspense>
    <button type="button">Beside the text</button>
    <Text widgetConfigId="plain" />
    <Text widgetConfigId="onGround" />
  </Suspense>
);

/**
 * The index will do as a key, since the number of heroes is fixed once the address has been read.
 */
const Heroes = () => (
  <>
    {Array.from({ length: many }, (_, index) => (
      <Hero key={index} widgetConfigId={`hero${index}`} communityId={communityId} />
    ))}
    {many === 1 && <Kit />}
  </>
);

const root = createRoot(document.body.appendChild(document.createElement("div")));
const start = performance.now();
// Without flushSync, render would only schedule the work, and the time taken below would be next
// to nothing.
flushSync(() =>
  root.render(
    <Provider store={store}>
      <Root widgetConfigId="root" communityId={communityId}>
        {text ? <Texts /> : <Heroes />}
      </Root>
    </Provider>,
  ),
);
// Left on the body for whoever measures from outside. It covers React's drawing, not the browser's
// painting.
document.body.dataset["milliseconds"] = String(performance.now() - start);
