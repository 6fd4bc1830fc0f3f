type Curried2<A, B, Result> = { (a: A, b: B): Result; (a: A): (b: B) => Result };
type Curried3<A, B, C, Result> = {
  (a: A, b: B, c: C): Result;
  (a: A, b: B): (c: C) => Result;
  (a: A): Curried2<B, C, Result>;
};

// The arguments are counted, not tested: a missing rectangle is still an argument.
export const curry2 = <A, B, Result>(run: (a: A, b: B) => Result) =>
  ((...args: [A] | [A, B]) => (args.length === 1 ? (b: B) => run(args[0], b) : run(args[0], args[1]))) as Curried2<
    A,
    B,
    Result
  >;

export const curry3 = <A, B, C, Result>(run: (a: A, b: B, c: C) => Result) =>
  ((...args: [A] | [A, B] | [A, B, C]) => {
    if (args.length === 1) return curry2((b: B, c: C) => run(args[0], b, c));
    return args.length === 2 ? (c: C) => run(args[0], args[1], c) : run(args[0], args[1], args[2]);
  }) as Curried3<A, B, C, Result>;
