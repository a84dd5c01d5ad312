import { Nothing } from "imports/ui/first-screens/message";
import { AppLink } from "korvessa-ui/components/shared/app-link";

/** Answers an address that leads nowhere, or to a screen that is still to be made. */
const Unknown = () => (
  <Nothing>
    <h1>This page is not there</h1>
    <p>The address may be mistyped, or the page is gone.</p>
    <AppLink to="/" className="button main">
      Go to the first page
    </AppLink>
  </Nothing>
);

export default Unknown;
