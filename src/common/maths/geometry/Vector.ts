import { radiansToDegrees } from '../trigonometry.ts';
import type { Point } from './geometryTypes.ts';

const DEFAULT_DIGITS = 8;

/** Methods that change a vector do so in place and answer the vector, so that calls chain. */
export class Vector {
  x: number;
  y: number;

  constructor(x = 0, y = 0) {
    this.x = x;
    this.y = y;
  }

  static fromObject({ x, y }: Point) {
    return new Vector(x, y);
  }

  static lineVector(start: Point, end: Point) {
    return Vector.fromObject(end).subtract(start);
  }

  clone() {
    return Vector.fromObject(this);
  }

  toObject(): Point {
    return { x: this.x, y: this.y };
  }

  add({ x, y }: Point) {
    return this.#set(this.x + x, this.y + y);
  }

  subtract({ x, y }: Point) {
    return this.#set(this.x - x, this.y - y);
  }

  multiplyScalar(factor: number) {
    return this.#set(this.x * factor, this.y * factor);
  }

  /** A vector without length comes to point to the right. */
  normalize() {
    const length = this.length();
    return length === 0 ? this.#set(1, 0) : this.#set(this.x / length, this.y / length);
  }

  perpendicular() {
    return this.#set(-this.y, this.x);
  }

  perpendicularRight() {
    return this.#set(this.y, -this.x);
  }

  toLength(length: number) {
    return this.normalize().multiplyScalar(length);
  }

  clampLength(max: number) {
    return this.lengthSq() < max * max ? this : this.toLength(max);
  }

  toFixed(digits?: number) {
    const cut = (value: number) => Number(value.toFixed(digits || DEFAULT_DIGITS));
    return this.#set(cut(this.x), cut(this.y));
  }

  length() {
    return Math.sqrt(this.lengthSq());
  }

  lengthSq() {
    return this.dot(this);
  }

  dot({ x, y }: Point) {
    return this.x * x + this.y * y;
  }

  angleDeg() {
    return radiansToDegrees(Math.atan2(this.y, this.x));
  }

  /** The signed length of the other vector's component along this one. */
  projectedMagnitude(other: Point) {
    return this.dot(other) / this.length();
  }

  /** The multiple of this vector that is the other one's projection onto it. */
  projectedRatio(other: Point) {
    return this.dot(other) / this.lengthSq();
  }

  // Adding zero turns -0 into 0, which would flip the angle of a vector that points left.
  #set(x: number, y: number) {
    this.x = x + 0;
    this.y = y + 0;
    return this;
  }
}
