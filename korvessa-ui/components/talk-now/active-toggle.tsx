import "korvessa-ui/components/talk-now/active-toggle.css";
import Switch from "korvessa-ui/components/shared/kit/switch";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useMethod } from "korvessa-ui/hooks/use-method";

type Props = Readonly<{ profile?: Partial<RecordIn<"people-profiles">> | undefined }>;

/** Lets those who answer the calls to a booth say whether they take them now. */
export function TalkNowActiveToggle({ profile = {} }: Props) {
  const { call, isLoading } = useMethod("people/profiles#toggleIsInBooth");
  if (!profile.canBeInBoothForTalkNow?.()) return null;
  const isInBooth = profile.isInBooth === true;
  return (
    <label className="header-talk-now">
      <span>Available for &quot;Talk Now&quot;</span>
      <Switch
        size="small"
        aria-label='Available for "Talk Now"'
        checked={isInBooth}
        disabled={isLoading}
        // What has failed leaves the switch as it was.
        onChange={() => void call({ isInBooth: !isInBooth }).catch(() => undefined)}
      />
    </label>
  );
}
