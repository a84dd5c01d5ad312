/*
 * Hands its properties on to GeoSuggest, with "input" as the class name where the caller gives
 * none.
 */
import { GeoSuggest } from "korvessa-ui/components/forms/fields/geosuggest/geosuggest";
import type { GeoSuggestProps } from "korvessa-ui/components/forms/fields/geosuggest/geosuggest";

/** An address, found by its beginning. */
const Address = ({ className = "input", ...rest }: GeoSuggestProps) => (
  <GeoSuggest className={className} {...rest} />
);

export default Address;
