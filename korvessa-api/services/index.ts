/** Loading this module connects the system with the outside services that hold meetings and keep files. Server only. */
import "korvessa-api/api/files/uploads";
import "korvessa-api/api/meetings/entrance";
import "korvessa-api/services/left-files";
import "korvessa-api/services/recordings";
import "korvessa-api/services/streams";
import "korvessa-api/services/video";
import "korvessa-api/services/video-events";
