/*
 * Lists people under a heading, inside an element whose tag the caller may choose.
 */
import { PeopleList } from "korvessa-ui/components/people/people-list";
import type { PeopleListProps } from "korvessa-ui/components/people/people-list";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { withDeviceData } from "korvessa-ui/composers/with-device-data/with-device-data";
import { compose } from "korvessa-ui/util/compose/composer";
import { createElement } from "korvessa-vendor/react";

type Props = PeopleListProps & Readonly<{ title?: string | undefined; tagName?: string | undefined }>;

/** People under a heading. */
function PeopleView({ title, tagName = "section", ...list }: Props) {
  // An empty title falls back to "People" as well as a missing one. "Speaker" is turned into
  // "Speakers" below; other titles stay as given.
  const heading = title || "People";
  // createElement because the tag is a string in a lowercase variable, which JSX would read as an
  // element called tagName.
  return createElement(
    tagName,
    list.styleName("section"),
    <div {...list.styleName("container")}>
      <h4>{heading === "Speaker" ? "Speakers" : heading}</h4>
      <PeopleList {...list} />
    </div>,
  );
}

export default compose(withDeviceData({ name: "People" }), styleNames())(PeopleView);
