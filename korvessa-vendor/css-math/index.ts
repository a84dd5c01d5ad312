/** A CSS number with its unit; a plain number has the empty one. */
type Quantity = { amount: number; unit: string };

const TOKEN = /\s*(?:(\d*\.?\d+(?:e[+-]?\d+)?)([a-z%]*)|([-+*/()]))/iy;

class Unreadable extends Error {}

/** Reads sums of products of factors, the usual way, and counts while it reads. */
class Reader {
  #position = 0;
  #token: { quantity?: Quantity; sign?: string } = {};

  constructor(readonly text: string) {
    this.#advance();
  }

  read(): Quantity {
    const result = this.#sum();
    if (this.#token.quantity || this.#token.sign) throw new Unreadable();
    return result;
  }

  #advance(): void {
    TOKEN.lastIndex = this.#position;
    const found = TOKEN.exec(this.text);
    if (!found && this.text.slice(this.#position).trim() !== "") throw new Unreadable();
    this.#position = found ? TOKEN.lastIndex : this.text.length;
    const [, amount, unit = "", sign] = found ?? [];
    this.#token = amount === undefined ? { sign } : { quantity: { amount: Number(amount), unit } };
  }

  #take(...signs: string[]): string | undefined {
    const { sign } = this.#token;
    if (sign === undefined || !signs.includes(sign)) return undefined;
    this.#advance();
    return sign;
  }

  #sum(): Quantity {
    let left = this.#product();
    for (let sign = this.#take("+", "-"); sign; sign = this.#take("+", "-")) {
      const right = this.#product();
      left = {
        amount: left.amount + (sign === "+" ? right.amount : -right.amount),
        unit: common(left, right),
      };
    }
    return left;
  }

  #product(): Quantity {
    let left = this.#factor();
    for (let sign = this.#take("*", "/"); sign; sign = this.#take("*", "/")) {
      const right = this.#factor();
      const unit = sign === "/" && left.unit === right.unit ? "" : common(left, right);
      left = { amount: sign === "*" ? left.amount * right.amount : left.amount / right.amount, unit };
    }
    return left;
  }

  #factor(): Quantity {
    const sign = this.#take("-", "+", "(");
    if (sign === "(") {
      const inner = this.#sum();
      if (!this.#take(")")) throw new Unreadable();
      return inner;
    }
    if (sign) {
      const { amount, unit } = this.#factor();
      return { amount: sign === "-" ? -amount : amount, unit };
    }
    const { quantity } = this.#token;
    if (!quantity) throw new Unreadable();
    this.#advance();
    return quantity;
  }
}

/** A plain number takes the other side's unit; two different units only the browser can add. */
function common(left: Quantity, right: Quantity): string {
  if (left.unit && right.unit && left.unit !== right.unit) throw new Unreadable();
  return left.unit || right.unit;
}

/**
 * The value of an expression over CSS numbers and lengths: "14px + 2" is "16px". What cannot be counted
 * here, such as "100% - 20px", is left to the browser as a `calc()`.
 */
export function calculate(expression: string): string {
  try {
    const { amount, unit } = new Reader(expression).read();
    return `${Number(amount.toFixed(6))}${unit}`;
  } catch (error) {
    if (error instanceof Unreadable) return `calc(${expression})`;
    throw error;
  }
}

export default calculate;
