/*
 * Plays one sound through an audio element, under either the browser's controls or a button and
 * slider of its own. The button, clicks and arrow keys act on the element through a shared ref.
 * The element's events then write playing, time, length and loaded range back into state, from
 * which the controls are drawn. So the state follows the element even when something else starts
 * or stops it.
 */
import { Icon } from "korvessa-ui/components/shared/icon";
import { useRef, useState } from "korvessa-vendor/react";
import type { KeyboardEvent, MouseEvent, SyntheticEvent } from "korvessa-vendor/react";

type Props = Readonly<{
  audio: Readonly<{ _id: string; url?: string | undefined; mimetype?: string | undefined }>;
  handleEnd?: (() => void) | undefined;
  isDownloadable?: boolean;
  /** Leaves the controls to the browser. */
  native?: boolean;
}>;

/** "01:05"; minutes go on counting after the hour. */
function formatTime(seconds: number): string {
  // Fractions are dropped first, so 3725.8 becomes 3725: 62 minutes and 5 seconds, shown as
  // "62:05".
  const whole = Math.floor(seconds);
  return [Math.floor(whole / 60), whole % 60].map((part) => String(part).padStart(2, "0")).join(":");
}

/**
 * A total of 0 gives "0%" rather than a division by zero. Otherwise the share is cut to a whole
 * number: 30 of 80 is 37.5, hence "37%".
 */
const percent = (part: number, total: number): string => `${total ? Math.trunc((100 * part) / total) : 0}%`;

/** The end of what has been loaded around the present time. */
function loadedUntil({ buffered, currentTime }: HTMLAudioElement): number {
  // Ranges come in order of time, so the search from the back finds the nearest one that has
  // begun. With 0–20 and 50–70 loaded and the time at 12, the second is passed over and the result
  // is 20.
  for (let index = buffered.length - 1; index >= 0; index--)
    if (buffered.start(index) <= currentTime) return buffered.end(index);
  return 0;
}

/**
 * The ref is empty while no element is mounted; then nothing happens.
 */
function goTo(audio: HTMLAudioElement | null, seconds: number): void {
  if (audio) audio.currentTime = seconds;
}

/** By so many seconds the keys move on. */
const STEPS: Readonly<Record<string, number>> = { ArrowLeft: -5, ArrowRight: 5 };

const prevent = (event: SyntheticEvent): void => event.preventDefault();

/** Plays a sound file with controls that look like the page. */
export function AudioPlayer({ audio, handleEnd, isDownloadable = true, native = false }: Props) {
  const element = useRef<HTMLAudioElement>(null);
  // Set by the element's play and pause events, not by the click itself, so the icon shows what
  // really happens.
  const [isPlaying, setIsPlaying] = useState(false);
  const [time, setTime] = useState(0);
  // Undefined as long as no finite length is known. The slider then stays at 0% and clicks on it
  // do nothing, but playing still works.
  const [total, setTotal] = useState<number>();
  const [loaded, setLoaded] = useState(0);
  // Comes from the `source` element, because that is where the browser reports a file it cannot
  // load or play.
  const [hasFailed, setHasFailed] = useState(false);

  const turn = (): void => {
    if (isPlaying) return element.current?.pause();
    // What failed for want of a connection may be there now.
    if (hasFailed) element.current?.load();
    // Takes the message away and brings the slider back before the new attempt; a further error on
    // the source sets it again.
    setHasFailed(false);
    // Browsers may refuse to play, which rejects the promise. The catch keeps the button on "Play"
    // and avoids an unhandled rejection.
    void element.current?.play().catch(() => setIsPlaying(false));
  };
  // Recordings that browsers have made, and streams, do not tell how long they are.
  const learnTotal = ({ currentTarget: { duration } }: SyntheticEvent<HTMLAudioElement>): void =>
    setTotal(Number.isFinite(duration) ? duration : undefined);
  const seek = ({ clientX, currentTarget }: MouseEvent<HTMLElement>): void => {
    // The place of the click within the bar is its share of the whole: 50 pixels into a bar of
    // 200, with a total of 80 seconds, goes to 20.
    const { left, width } = currentTarget.getBoundingClientRect();
    if (total) goTo(element.current, ((clientX - left) / width) * total);
  };
  const step = ({ key }: KeyboardEvent): void => {
    // Keys without a step are ignored. No total is needed here, so the arrows also work on sounds
    // of unknown length: from 12, the right one goes to 17.
    if (STEPS[key]) goTo(element.current, time + STEPS[key]);
  };
  // Runs when the sound has reached its end; a pause does not call `handleEnd`.
  const end = (): void => {
    setIsPlaying(false);
    handleEnd?.();
  };
  const played = percent(time, total ?? 0);
  return (
    <div className="g-audio-player">
      {!native && (
        <>
          <button
            type="button"
            className="g-audio-player_play"
            aria-label={isPlaying ? "Pause" : "Play"}
            onClick={turn}
          >
            <Icon name={`fas fa-fw fa-${isPlaying ? "pause" : "play"}`} />
          </button>
          {hasFailed ? (
            <span role="alert">This sound can’t be played here.</span>
          ) : (
            <>
              <span className="g-audio-player_duration">
                {formatTime(time)}/{total !== undefined && formatTime(total)}
              </span>
              <div
                className="g-audio-player_bar"
                role="slider"
                tabIndex={0}
                aria-label="Position"
                aria-valuemin={0}
                aria-valuemax={Math.floor(total ?? 0)}
                aria-valuenow={Math.floor(time)}
                aria-valuetext={formatTime(time)}
                onClick={seek}
                onKeyDown={step}
              >
                <div className="g-audio-player_download" style={{ width: percent(loaded, total ?? 0) }} />
                <div className="g-audio-player_progress" style={{ width: played }} />
                <div className="g-audio-player_knob" style={{ left: played }} />
              </div>
            </>
          )}
        </>
      )}
      <audio
        ref={element}
        id={`audio_file_${audio._id}`}
        hidden={!native}
        controls
        controlsList="nodownload"
        onContextMenu={isDownloadable ? undefined : prevent}
        onLoadedMetadata={learnTotal}
        onDurationChange={learnTotal}
        onTimeUpdate={({ currentTarget }) => setTime(currentTarget.currentTime)}
        onProgress={({ currentTarget }) => setLoaded(loadedUntil(currentTarget))}
        onPlay={() => setIsPlaying(true)}
        onPause={() => setIsPlaying(false)}
        onEnded={end}
      >
        <source src={audio.url} type={audio.mimetype} onError={() => setHasFailed(true)} />
        Sorry looks like your browser does not support audios. Please download the audio and listen it on your
        device.
      </audio>
    </div>
  );
}
