/*
 * Links a company to its profiles, files and booth staff, and keeps its shared fields in step with
 * its profiles. A profile is found by the pair of organisation and community, so the methods about
 * a single community need its id. Data flows back through updateFromProfile, which copies the
 * shared fields from a profile and asks for a QR code if the stored company has none.
 */
import type { Cursor } from "korvessa-platform/collection/cursor";
import { getCollection } from "korvessa-platform/collection/registry";
import type File from "korvessa-collections/models/file";
import type OrganizationProfile from "korvessa-collections/models/organizations/profile";
import { recordOf } from "korvessa-collections/models/record";
import organizationSchema from "korvessa-schema/models/organizations/organization";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FILE_TYPES } from "korvessa-utilities/constants/files";
import { updateQrCodeUrl } from "korvessa-utilities/lib/ddp/remote/generate-qr-code";
import { isEqual, pick } from "korvessa-vendor/lodash";

/** What an organisation has in common with its profiles. The one that was written last has the say. */
const SHARED_FIELDS = ["name", "description", "isSample"] as const;

const { VIDEO_EXTERNAL, VIDEO_RECORDED, VIDEO_UPLOADED, FILE_UPLOADED } = FILE_TYPES;

/** A company, in whatever communities it takes part. */
export default class Organization extends recordOf(organizationSchema) {
  profiles(): OrganizationProfile[] {
    const organizationId = this._id;
    return getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES).find({ organizationId }).fetch();
  }

  profileFor(communityId: string | null | undefined): OrganizationProfile | undefined {
    // Without a community there is no one profile to pick, so nothing is looked up.
    if (!communityId) return undefined;
    const selector = { organizationId: this._id, communityId };
    return getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES).findOne(selector);
  }

  photoUrlFor(communityId: string | null | undefined): string | undefined {
    return this.profileFor(communityId)?.photoUrl();
  }

  /**
   * Takes any file types, not just videos: getDocuments uses it too. It returns the cursor
   * unfetched, so the caller decides how to read it.
   */
  getVideosCursor(types: readonly string[]): Cursor<File> {
    return getCollection(COLLECTIONS_NAMES.FILES).find({ type: { $in: types }, _organizationId: this._id });
  }

  getVideos(): File[] {
    return this.getVideosCursor([VIDEO_EXTERNAL, VIDEO_RECORDED, VIDEO_UPLOADED]).fetch();
  }

  getDocuments(): File[] {
    return this.getVideosCursor([FILE_UPLOADED]).fetch();
  }

  /** Who stands at the organisation's booth in a community. */
  getStaffIdsForCommunity(communityId: string): string[] {
    const memberships = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS);
    return memberships.getPeopleIds({ organizationId: this._id, communityId });
  }

  /** Takes over what a profile says about the organisation itself. */
  updateFromProfile(profile: OrganizationProfile, done?: ((error?: unknown) => void) | null): void {
    const organizations = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS);
    // Compares with the document as it is stored now, since this record may have been read
    // earlier.
    const stored = organizations.findOne(this._id);
    if (!stored) return;
    // `pick` leaves out fields that the profile lacks, and the comparison covers the remaining
    // ones alone. A profile with just a name and a description is compared on those two, and the
    // stored `isSample` stays as it is.
    const $set = pick(profile, SHARED_FIELDS);
    if (!isEqual($set, pick(stored, Object.keys($set))))
      organizations.update(this._id, { $set }, {}, done ?? undefined);
    // Does not depend on whether a shared field has changed.
    if (!stored.qrCodeUrl) this.updateQrCodeUrl();
  }

  updateQrCodeUrl(): void {
    const { _id } = this;
    // Without `this.` the call goes to the imported function, not back to this method. The code's
    // content is the bare id.
    updateQrCodeUrl({ _id, content: _id, collectionName: COLLECTIONS_NAMES.ORGANIZATIONS });
  }
}
