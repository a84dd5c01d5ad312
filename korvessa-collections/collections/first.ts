/**
 * The collections that every page reads. They come with the page, and a phone waits for each of them. All others come
 * by `on-demand` when a screen first asks for one.
 */
import "korvessa-collections/collections/accounts/accounts";
import "korvessa-collections/collections/communities/communities";
import "korvessa-collections/collections/images";
import "korvessa-collections/collections/meta/counts";
import "korvessa-collections/collections/nav-links/nav-links";
import "korvessa-collections/collections/page-routes/page-routes";
import "korvessa-collections/collections/pages/pages";
import "korvessa-collections/collections/people/people";
import "korvessa-collections/collections/people/profiles";
import "korvessa-collections/collections/permissions/permissions";
import "korvessa-collections/collections/permissions/roles";
import "korvessa-collections/collections/sites/sites";
import "korvessa-collections/collections/style-settings";
import "korvessa-collections/collections/terms";
import "korvessa-collections/collections/users/users";
