/** All publications. Each area has a folder; each file offers what is read together. */
import "korvessa-api/utils/publications/changes";
import "./meetings/want-to-meet";
