import { othersTurn } from "korvessa-platform/turns";

/** The milliseconds for which long work keeps all others waiting at a stretch. */
const TURN = 1;

/** Long work asks for it before each of its steps: others go first whenever it has had its turn. */
export class SpareTime {
  #end = performance.now() + TURN;

  async next(): Promise<void> {
    if (performance.now() < this.#end) return;
    await othersTurn();
    this.#end = performance.now() + TURN;
  }
}
