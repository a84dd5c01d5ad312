/*
 * Lets places be drawn on a plan and keeps the shapes in localStorage. Drawing holds the shapes
 * and the selected place; a change from the map goes through keep, which writes storage and state
 * together. The shapes are also printed as JSON below the map, where they can be read from
 * outside.
 */
import "korvessa-styles/base/index.css";
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import { Map } from "korvessa-ui/components/maps/map";
import type { Feature } from "korvessa-ui/components/maps/layers";
import { createRoot } from "korvessa-vendor/react-dom/client";
import { useState } from "korvessa-vendor/react";
import { Provider } from "korvessa-vendor/react-redux";

/** A map on which places are drawn and reshaped. What is drawn stays in this browser; `?view` only shows it. */
openCache();

/**
 * The name serves as the id too. The third one holds markup, so it shows whether a name is
 * displayed as text.
 */
const LOCATIONS = ["Hall", "Desk", "Garden <b>2</b>"].map((name) => ({ _id: name, name }));
const KEPT = "trial map";

/**
 * The drawing has to be encoded: an unescaped "#", as in its colours, would begin a fragment and
 * cut the data URL short.
 */
const PLAN = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" width="1200" height="800"><path fill="#eee" stroke="#555" stroke-width="8" d="M40 40h1120v720H40zM600 40v400H40"/></svg>',
)}`;

const read = (): Feature[] => JSON.parse(localStorage.getItem(KEPT) ?? "[]");

/**
 * Passing read itself to useState means storage is parsed at the first render alone. Editing is on
 * while the query string is empty, so any query turns it off, not just `?view`.
 */
function Drawing() {
  const [features, setFeatures] = useState(read);
  const [selected, setSelected] = useState("Hall");
  const keep = (feature: Feature): void => {
    // Keeps one shape for each place. If Hall and Desk are stored and Hall changes, the list
    // becomes Desk, Hall, with the place's id as the shape's _id.
    const others = features.filter(({ locationId }) => locationId !== feature.locationId);
    const next = [...others, { ...feature, _id: feature.locationId }];
    localStorage.setItem(KEPT, JSON.stringify(next));
    setFeatures(next);
  };
  const props = { map: { _id: "plan" }, overlayImage: { url: PLAN }, features, locations: LOCATIONS };
  return (
    <>
      <p>
        {LOCATIONS.map(({ _id, name }) => (
          <button key={_id} type="button" aria-pressed={_id === selected} onClick={() => setSelected(_id)}>
            {name}
          </button>
        ))}
      </p>
      <Map
        {...props}
        edit={!location.search}
        selectedLocationId={selected}
        onLocationSelect={(_, { id }) => setSelected(id)}
        onFeatureChange={keep}
      />
      <pre id="features">{JSON.stringify(features)}</pre>
    </>
  );
}

createRoot(document.body.appendChild(document.createElement("div"))).render(
  <Provider store={store}>
    <Drawing />
  </Provider>,
);
void import("korvessa-vendor/fontawesome-free/index.css");
