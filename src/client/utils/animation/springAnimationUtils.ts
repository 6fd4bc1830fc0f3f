/** One step of a damped spring. At rest it answers exactly the target and no velocity. */
export function getInterpolatedPosition(
  seconds: number,
  position: number,
  velocity: number,
  target: number,
  stiffness: number,
  damping: number,
  precision = 0.1,
): [position: number, velocity: number] {
  const nextVelocity = velocity + (stiffness * (target - position) - damping * velocity) * seconds;
  const nextPosition = position + nextVelocity * seconds;
  const isAtRest = Math.abs(nextVelocity) < precision && Math.abs(target - nextPosition) < precision;
  return isAtRest ? [target, 0] : [nextPosition, nextVelocity];
}
