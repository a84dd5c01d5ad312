/*
 * Joins the phone's scope to the shared initial-data step, and has `localConfig` store each scope
 * once confirmed.
 */
import { cordovaConfig } from "imports/startup/client/initial-data/cordova-config";
import { setInitialData } from "imports/startup/client/initial-data/initial-data";
import { localConfig } from "imports/startup/client/initial-data/local-config";

export const cordovaSetInitialData = () =>
  setInitialData("cordovaSetInitialData", { read: cordovaConfig.get, remember: localConfig.set });
