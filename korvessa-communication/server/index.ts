/** Loading this module has campaigns made and sent. Server only. */
import "korvessa-communication/api/methods";
import "korvessa-communication/server/ask-organisers";
import "korvessa-communication/server/campaign-images";
import "korvessa-communication/server/get-device-info";
import "korvessa-communication/server/run-scheduler";
import "korvessa-communication/server/sending/address-notice";
import "korvessa-communication/server/sending/execute-campaign";
import "korvessa-communication/server/sending/owner-notice";
import { oneSignal } from "korvessa-communication/server/services/onesignal";
import { usePushService } from "korvessa-communication/server/services/push-service";
import "korvessa-communication/server/setup/communication";
import "korvessa-communication/server/setup/content-layouts";
import "korvessa-communication/server/setup/system-templates";

// Runs after all the imports above, when the job handlers are already registered. That is early
// enough for getDeviceInfo, which looks for the service only when a job runs, but without this
// call each such job would fail.
usePushService(oneSignal);
