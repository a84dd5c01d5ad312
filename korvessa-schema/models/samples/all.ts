import { communicationSamples } from "./communication";
import { communities } from "./communities";
import { dataImport } from "./data-import";
import { filesSamples } from "./files";
import { gamesSamples } from "./games";
import { labelsSamples } from "./labels";
import { leadsSamples } from "./leads";
import { mapsSamples } from "./maps";
import { meetingsSamples } from "./meetings";
import { messagesSamples } from "./messages";
import { notificationsSamples } from "./notifications";
import { organizationsSamples } from "./organizations";
import { pagesSamples } from "./pages";
import { peopleSamples } from "./people";
import { permissionsSamples } from "./permissions";
import { platformSamples } from "./platform";
import type { Samples } from "./sample";
import { surveysSamples } from "./surveys";
import { usersSamples } from "./users";
import { styleSettingsSamples, widgetConfigsSamples } from "./widgets";

/** By the collection's name. */
export const samplesByCollection: Samples = {
  ...communicationSamples,
  ...communities,
  ...dataImport,
  ...filesSamples,
  ...gamesSamples,
  ...labelsSamples,
  ...leadsSamples,
  ...mapsSamples,
  ...meetingsSamples,
  ...messagesSamples,
  ...notificationsSamples,
  ...organizationsSamples,
  ...pagesSamples,
  ...peopleSamples,
  ...permissionsSamples,
  ...platformSamples,
  ...surveysSamples,
  ...usersSamples,
};

/** By the type of the widget or of the style setting. */
export const samplesByType: Samples = { ...widgetConfigsSamples, ...styleSettingsSamples };
