import { transformUrlForCaching } from "korvessa-utilities/common/offline";
import { memo, useState } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";

type Props = ComponentProps<"img"> &
  Readonly<{
    /** Takes the place of a picture that cannot be loaded, for good. */
    srcOnError?: string | undefined;
  }>;

/** A picture, of which phones keep a copy for times without a connection. */
export const Image = memo(function Image({ src, srcOnError, onError, ...rest }: Props) {
  const [substitute, setSubstitute] = useState<string>();
  const shown = substitute ?? src;
  const replace: Props["onError"] = (event) => {
    setSubstitute(srcOnError);
    onError?.(event);
  };
  return (
    <img
      alt=""
      {...rest}
      src={shown && transformUrlForCaching(shown)}
      onError={srcOnError && !substitute ? replace : onError}
    />
  );
});
