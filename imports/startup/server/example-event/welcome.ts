import { file } from "imports/startup/server/example-event/widgets";
import type Community from "korvessa-collections/models/communities/community";
import { openWithBanner } from "korvessa-collections/templates/defaults/home-banner";

/** The words stand in the sky of the picture, and on its colour until the picture is there. */
const styles = {
  backgroundColor: "#0b5a6b",
  widgetWidth: "100%",
  minHeight: "440px",
  paddingTop: "48px",
  paddingBottom: "190px",
  headingFontColor: "#fff",
  subheadingFontColor: "#fff",
};

/** Opens the home page with a picture of the place. */
export const writeWelcome = (event: Community): boolean =>
  openWithBanner(event, {
    styles,
    picture: { url: file("harbour.svg"), filename: "harbour.svg", mimetype: "image/svg+xml" },
  });
