import { settings } from "korvessa-platform/settings";
import { type ParamBuilder, always } from "korvessa-utilities/lib/query-builder/query-builder";

const { isSupervisor, isApp, isAdmin } = settings.public;

const REROUTED = {
  ...(isApp === true && { rerouteUrl: { $exists: true } }),
  ...(isAdmin === true && { rerouteAdminUrl: { $exists: true } }),
};

/**
 * Leaves disabled communities out. Supervisors see them, and with `reroute` they are found if they have another
 * address for this site.
 */
export const excludeDisabledBuilder: ParamBuilder<{
  reroute?: boolean | undefined;
  excludeDisabled?: boolean | undefined;
}> = ({ reroute, excludeDisabled }) => {
  if (isSupervisor === true && excludeDisabled !== true) return {};
  const isEnabled = { disabledAt: { $exists: false } };
  return always(reroute === true ? { $or: [isEnabled, REROUTED] } : isEnabled);
};

export default excludeDisabledBuilder;
