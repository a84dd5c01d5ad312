import { useEffect, useEffectEvent, useState } from "korvessa-vendor/react";

/** Which option is chosen. With other options the first one is, and the caller hears of it as of any choice. */
export function useFirstOption(
  options: readonly Readonly<{ key: string }>[],
  onChange: (key: string | undefined) => void,
): [chosen: string | undefined, choose: (key: string | undefined) => void] {
  const [chosen, setChosen] = useState<string>();
  const choose = (key: string | undefined): void => {
    setChosen(key);
    onChange(key);
  };
  const chooseFirst = useEffectEvent(() => choose(options[0]?.key));
  const keys = options.map(({ key }) => key).join("\n");
  useEffect(() => chooseFirst(), [keys]);
  return [chosen, choose];
}
