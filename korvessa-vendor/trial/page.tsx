/*
 * Puts a click counter and all samples on one page, under a shared store, language and theme
 * settings. The counter goes the whole way from a dispatched action through the reducer to a
 * plural message, while the samples load one by one. The browser test finds its way by the ids
 * given here.
 */
import { FormattedMessage, IntlProvider } from "korvessa-vendor/react-intl";
import { ConfigProvider, enUS } from "korvessa-vendor/antd/config";
import { StrictMode, Suspense } from "korvessa-vendor/react";
import { createRoot } from "korvessa-vendor/react-dom/client";
import { Provider, useDispatch, useSelector } from "korvessa-vendor/react-redux";
import { applyMiddleware, combineReducers, createStore } from "korvessa-vendor/redux";
import { thunk } from "korvessa-vendor/redux-thunk";
import { formMiddleware } from "korvessa-vendor/react-final-form";
import { reducer as form } from "korvessa-vendor/react-final-form/reducer";
import { samples } from "./samples";

type State = { clicks: number };

/**
 * The default of 0 serves the store's first call, which passes no state; other actions leave the
 * count as it is.
 */
const clicks = (state = 0, { type }: { type: string }): number => (type === "click" ? state + 1 : state);
/**
 * The keys are part of the contract: the counter reads "clicks", and the form sample reads "form".
 */
const store = createStore(
  combineReducers({ clicks, form }),
  undefined,
  applyMiddleware(thunk, formMiddleware),
);

function Clicks() {
  const count = useSelector((state: State) => state.clicks);
  const dispatch = useDispatch();
  // After one click the text is "1 click so far"; the b function draws what stands between the
  // tags.
  return (
    <button type="button" id="clicks" onClick={() => dispatch({ type: "click" })}>
      <FormattedMessage
        id="clicks"
        defaultMessage="{count, plural, one {# click} other {# clicks}} <b>so far</b>"
        values={{ count, b: (text) => <b key="b">{text}</b> }}
      />
    </button>
  );
}

/**
 * The page that loads this script has no container, so one is made here.
 */
const element = document.createElement("main");
document.body.append(element);

// Each sample has a Suspense of its own, so one that is still loading does not hide the others.
// Without a fallback its section stays empty until then.
createRoot(element).render(
  <StrictMode>
    <title>All libraries on one page</title>
    <Provider store={store}>
      <IntlProvider locale="en" onError={() => undefined}>
        <ConfigProvider locale={enUS} componentSize="large">
          <Clicks />
          {samples.map(({ name, Sample }) => (
            <section key={name} id={name}>
              <Suspense>
                <Sample />
              </Suspense>
            </section>
          ))}
        </ConfigProvider>
      </IntlProvider>
    </Provider>
  </StrictMode>,
);
