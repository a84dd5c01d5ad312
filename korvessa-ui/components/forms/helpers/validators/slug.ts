/*
 * Asks the server whether a community's slug is free, and fails with an error under slug if it is
 * taken.
 */
import { isAvailable } from "korvessa-ui/components/forms/helpers/validators/is-available";

type Values = Readonly<{ slug?: string | null }>;
/**
 * Without an edited community the id is sent as undefined.
 */
type Props = Readonly<{ editedCommunity?: Readonly<{ _id?: string }> }>;

/** No other community has the subdomain. */
async function slugValidator({ slug }: Values, _: unknown, { editedCommunity = {} }: Props): Promise<void> {
  if (!slug) return;
  await isAvailable(
    "communities/communities#isSlugAvailable",
    { slug, communityId: editedCommunity._id },
    { slug: "Subdomain is already in use." },
  );
}

export default slugValidator;
