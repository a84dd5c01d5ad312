/*
 * Turns typed text into suggestions of places through the map service. Opening loads the script,
 * checks that the places library is there and returns the function that asks. A suggestion carries
 * only its label at first; its position is fetched when `locate` is called. The questions and
 * suggestions of one opening share a session token, which `locate` replaces.
 */
import { loadScript } from "../load-script";
import type { MapLibrary } from "./map";

export type Location = Readonly<{ lat: number; lng: number }>;

type Place = Readonly<{
  fetchFields(request: Readonly<{ fields: readonly string[] }>): Promise<unknown>;
  location?: Readonly<{ toJSON(): Location }> | null;
}>;

type Prediction = Readonly<{ text: Readonly<{ text: string }>; toPlace(): Place }>;

type SuggestionRequest = Readonly<{ input: string; sessionToken: unknown }>;

/** What the program uses of the places library. */
type Places = Readonly<{
  AutocompleteSessionToken: new () => unknown;
  AutocompleteSuggestion: Readonly<{
    fetchAutocompleteSuggestions(
      request: SuggestionRequest,
    ): Promise<Readonly<{ suggestions: readonly Readonly<{ placePrediction: Prediction | null }>[] }>>;
  }>;
}>;

declare global {
  var google: Readonly<{ maps: Readonly<{ places?: Places }> & Partial<MapLibrary> }> | undefined;
}

export type PlaceSuggestion = Readonly<{ label: string; locate: () => Promise<Location | undefined> }>;

/** Answers places for what is typed. The service's script comes with the first question. */
export async function openPlaceSuggestions(
  script: string,
): Promise<(typed: string) => Promise<PlaceSuggestion[]>> {
  await loadScript(script);
  const places = globalThis.google?.maps.places;
  if (!places) throw new Error("The map service has come without its places");
  // A session lasts until a place is chosen; the service counts it as one request.
  let sessionToken = new places.AutocompleteSessionToken();
  return async (input) => {
    const { suggestions } = await places.AutocompleteSuggestion.fetchAutocompleteSuggestions({
      input,
      sessionToken,
    });
    // An entry without a place prediction is dropped, so the answer can be shorter than the
    // service's list, or empty.
    return suggestions.flatMap(({ placePrediction: found }) =>
      found
        ? {
            label: found.text.text,
            locate: async () => {
              const place = found.toPlace();
              await place.fetchFields({ fields: ["location"] });
              // Renewed only once the fetch has succeeded: a failed one rejects before this line
              // and keeps the session. Later questions carry the new token, also those asked
              // through the same function.
              sessionToken = new places.AutocompleteSessionToken();
              return place.location?.toJSON();
            },
          }
        : [],
    );
  };
}
