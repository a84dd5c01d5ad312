/*
 * Types into the drawn search bar, presses Enter and checks which place and map reach
 * onLocationSelect.
 */
import { SearchBar } from "korvessa-ui/components/forms/fields/search-bar/search-bar";
import { openPage, settle, typeInto } from "korvessa-ui/testing";
import { MAP_FEATURE_TYPES } from "korvessa-utilities/constants/maps";
import { expect, test, vi } from "vitest";

test("of the places with the same words the one comes first that is called like that, on whichever map", () => {
  const onSelect = vi.fn<(place: object) => void>();
  // By text, "booth 12" sorts before "booth 2", and it also contains both typed words, so plain
  // sorting would hand Enter the wrong booth.
  const locations = ["Booth 12", "Booth 2", "Booth 20"].map((name) => ({ _id: name, name }));
  // Booth 12 alone carries a mapId of its own; the two others have to fall back to the bar's
  // "hall".
  const features = locations.map(({ _id: locationId }) => ({
    locationId,
    type: MAP_FEATURE_TYPES.POINT,
    coordinates: [[0, 0]],
    ...(locationId === "Booth 12" && { mapId: "other hall" }),
  }));
  const { page, draw, close } = openPage();
  draw(<SearchBar mapId="hall" locations={locations} features={features} onLocationSelect={onSelect} />);
  const field = page.querySelector("input");
  typeInto(field, "booth 2");
  settle(() => field?.dispatchEvent(new KeyboardEvent("keydown", { key: "Enter", bubbles: true })));
  expect(onSelect).toHaveBeenCalledWith({ locationId: "Booth 2", mapId: "hall" });
  typeInto(field, "booth 12");
  settle(() => field?.dispatchEvent(new KeyboardEvent("keydown", { key: "Enter", bubbles: true })));
  expect(onSelect).toHaveBeenLastCalledWith({ locationId: "Booth 12", mapId: "other hall" });
  close();
});
