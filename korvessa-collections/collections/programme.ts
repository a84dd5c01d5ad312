/** The collections of sessions and private meetings, those that their records ask for, and the filters of lists. */
import "korvessa-collections/collections/filters/filters";
import "korvessa-collections/collections/labels/label-sets";
import "korvessa-collections/collections/labels/labels";
import "korvessa-collections/collections/meetings/calendars";
import "korvessa-collections/collections/meetings/meetings";
import "korvessa-collections/collections/meetings/memberships/memberships";
import "korvessa-collections/collections/meetings/roles/roles";
import "korvessa-collections/collections/meetings/time-slot-sets";
import "korvessa-collections/collections/notes";
import "korvessa-collections/collections/organizations/memberships";
import "korvessa-collections/collections/organizations/organizations";
import "korvessa-collections/collections/organizations/profiles";
import "korvessa-collections/collections/profiles/attributes";
import "korvessa-collections/collections/resources/locations";
