import { AppLink } from "korvessa-ui/components/shared/app-link";
import { getUrl, TYPES } from "korvessa-utilities/constants/system-pages";

type Props = Readonly<{
  location: Readonly<{ _id?: string | undefined; name?: string | undefined }>;
  /** The map that shows it, if any. */
  mapId?: string | undefined;
}>;

/** A room or stand by its name, which leads to its place. */
export const PlaceName = ({ location: { _id, name }, mapId }: Props) =>
  mapId ? (
    <AppLink to={`${getUrl(TYPES.MAPS)}#/?mapId=${mapId}&mapLocationIds[0]=${_id}`}>{name}</AppLink>
  ) : (
    name
  );
