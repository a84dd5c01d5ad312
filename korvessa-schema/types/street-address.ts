/*
 * Describes a postal address in the United States, of which any part may be missing.
 */
import { schema } from "korvessa-platform/schema/schema";

/**
 * Includes territories and the military codes AA, AE and AP; "ny" in lower case is refused.
 */
const STATES =
  "AL AK AS AZ AR AA AE AP CA CO CT DE DC FL FM GA GU HI IA ID IL IN KS KY LA MA MD ME MH MI MN MO MP MS MT NC ND NE NH NJ NM NV NY OH OK OR PA PR PW RI SC SD TN TX UT VA VI VT WA WI WV WY".split(
    " ",
  );

const streetAddress = schema({
  street: { type: String, optional: true, max: 100 },
  city: { type: String, optional: true, max: 50 },
  state: { type: String, optional: true, allowedValues: STATES },
  zip: { type: String, optional: true, regEx: /^\d{5}$/ },
});

export default streetAddress;
