/** All publications. Each area has a folder; each file offers what is read together. */
import "korvessa-api/utils/publications/changes";
import "./communities/communities";
import "./counts";
import "./initial-data";
import "./meetings/ceu-credits";
import "./meetings/meetings";
import "./meetings/memberships";
import "./meetings/settings";
import "./meetings/want-to-meet";
import "./organizations/organizations";
import "./people/people";
import "./people/profiles";
import "./profiles/attributes";
