/** Every module that offers something by being loaded: methods, publications, jobs, routes. */
import "korvessa-platform/accounts/login";
import "korvessa-platform/accounts/own-user";
import "korvessa-platform/jobs/remote-jobs";
import "korvessa-utilities/common/cache/shared";
import "korvessa-collections/collections";
import "korvessa-collections/jobs";
import "korvessa-api/api/statistics/compute";
import "korvessa-api/publications";
import "korvessa-api/services";
import "imports/api/methods";
import "imports/sign-in/server/receive";
import "imports/startup/server/event-page";
import "imports/startup/server/monitoring";
import "imports/startup/server/retire-service-worker";
import "korvessa-communication/server";
import "korvessa-importer/server/import/schedule";
