/** Loading this module has the jobs done that work through stored documents. Server only. */
import "korvessa-collections/jobs/clear-agendas";
import "korvessa-collections/jobs/clear-forum";
import "korvessa-collections/jobs/clear-up-after-community";
import "korvessa-collections/jobs/count";
import "korvessa-collections/jobs/count-staff-met";
import "korvessa-collections/jobs/create-samples";
import "korvessa-collections/jobs/create-template";
import "korvessa-collections/jobs/enable-talk-now";
import "korvessa-collections/jobs/follow-time-zone";
import "korvessa-collections/jobs/generate-qr-code";
import "korvessa-collections/jobs/give-credits";
import "korvessa-collections/jobs/open-discussions";
import "korvessa-collections/jobs/remove-answers";
import "korvessa-collections/jobs/remove-many";
import "korvessa-collections/jobs/update-many";
