/*
 * Takes a place by name, with suggestions from Google Maps when a map service is there and a plain
 * text input otherwise. Typing runs through a debounced search in `usePlaces`, and what it finds
 * becomes the options of the select. Choosing one looks up its location and then tells the form
 * the place, its name and where it is. When a request fails, the typed text itself is stored
 * instead.
 */
import { AdvancedSelect } from "korvessa-ui/components/forms/fields/advanced-select/advanced-select";
import { Text } from "korvessa-ui/components/forms/inputs";
import { _console } from "korvessa-utilities/common/console";
import { getGoogleMapsUrl, hasMapService } from "korvessa-utilities/common/maps";
import { openPlaceSuggestions } from "korvessa-vendor/google-maps";
import type { Location, PlaceSuggestion } from "korvessa-vendor/google-maps";
import { debounce } from "korvessa-vendor/lodash";
import { useEffect, useEffectEvent, useMemo, useState } from "korvessa-vendor/react";

type Suggestion = Readonly<{ label: string; location?: Location | undefined }>;

export type GeoSuggestProps = Readonly<{
  value?: string | null | undefined;
  /** Gets the name of the place. */
  onChange?: ((label: string | null) => void) | undefined;
  /** Gets the place, nothing when the field is emptied. */
  onSuggestSelect?: ((place: Suggestion | undefined) => void) | undefined;
  /** The field of the form that keeps where the place is. */
  locationField?: Readonly<{ onChange?: ((location: Location | null) => void) | undefined }> | undefined;
  className?: string | undefined;
  placeholder?: string | undefined;
  disabled?: boolean | undefined;
}>;

/** How long typing must pause before places are asked for. */
const PAUSE = 250;

function usePlaces() {
  const [places, setPlaces] = useState<readonly PlaceSuggestion[]>([]);
  const [unanswered, setUnanswered] = useState<Suggestion>();
  const search = useMemo(() => {
    // Shared by all requests of this field, so that a late answer cannot replace a newer one: if
    // "par" is asked and then "paris", the answer to "par" finds "paris" here and is dropped.
    let asked = "";
    const ask = async (typed: string): Promise<void> => {
      asked = typed;
      try {
        const suggest = await openPlaceSuggestions(getGoogleMapsUrl());
        const found = await suggest(typed);
        if (asked === typed) setPlaces(found);
      } catch (error) {
        _console.warn("There are no place suggestions:", error);
        // A new object each time, so the effect in `Places` runs again even when the same text
        // fails twice.
        setUnanswered({ label: typed });
      }
    };
    return debounce((typed: string) => {
      if (typed.trim()) void ask(typed);
      else setPlaces([]);
    }, PAUSE);
  }, []);
  // Keeps a search that is still waiting out its pause from starting after the field is gone. A
  // request already under way is not stopped.
  useEffect(() => () => search.cancel(), [search]);
  return { places, unanswered, search };
}

function Places({ value, onChange, onSuggestSelect, locationField, ...rest }: GeoSuggestProps) {
  const { places, unanswered, search } = usePlaces();
  // While this is a string it is shown in place of `value`; undefined hands the display back to
  // the form.
  const [typed, setTyped] = useState<string>();
  // Tells all three listeners. Without a place they get undefined, null and null, in this order.
  const store = (place: Suggestion | undefined): void => {
    onSuggestSelect?.(place);
    onChange?.(place?.label ?? null);
    locationField?.onChange?.(place?.location ?? null);
  };
  // Unlike `store` alone, this also ends the typing, so the field shows the form's value again.
  const report = (place: Suggestion | undefined): void => {
    setTyped(undefined);
    store(place);
  };
  // While the service is away nothing can be chosen, and what is typed must not be lost.
  const keepTyped = useEffectEvent((place: Suggestion) => {
    // The text may have moved on since the request: a failure for "par" is ignored once the field
    // reads "paris".
    if (place.label === typed) store(place);
  });
  // `keepTyped` is an effect event: it reads the latest `typed` without being a dependency, so
  // typing alone does not run this effect.
  useEffect(() => {
    if (unanswered) keepTyped(unanswered);
  }, [unanswered]);
  const choose = async (label: string): Promise<void> => {
    // Labels serve as option keys, so of two places with the same label the first is taken.
    const place = places.find((one) => one.label === label);
    if (!place) return;
    try {
      // The place is reported only once its location is known. If the lookup fails, the name is
      // still kept and the location field gets null.
      report({ label, location: await place.locate() });
    } catch (error) {
      _console.warn("The place could not be found on the map:", error);
      report({ label });
    }
  };
  const type = (text: string): void => {
    setTyped(text);
    search(text);
    // Emptying the field is reported at once, without waiting for the pause. After a failed
    // request, each further change is stored as it is typed.
    if (text === "") report(undefined);
    else if (unanswered) store({ label: text });
  };
  return (
    <AdvancedSelect
      {...rest}
      mode="combobox"
      value={typed ?? value ?? ""}
      options={places.map(({ label }) => ({ key: label, text: label }))}
      filterOption={false}
      onSearch={type}
      onSelect={(label) => void choose(String(label))}
    />
  );
}

/** A place by its name, with suggestions from the map service. Without one it takes what is typed. */
export function GeoSuggest(props: GeoSuggestProps) {
  if (hasMapService()) return <Places {...props} />;
  // `locationField` is taken out so that it does not reach the text input; a typed name has no
  // location to report.
  const { value, onChange, onSuggestSelect, locationField: _, ...rest } = props;
  const take = (label: string | null): void => {
    onSuggestSelect?.(label === null ? undefined : { label });
    onChange?.(label);
  };
  return <Text {...rest} value={value} onChange={take} />;
}

export default GeoSuggest;
