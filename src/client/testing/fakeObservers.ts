import { act } from '@testing-library/react';
import { onTestFinished, vi } from 'vitest';

type Entry = { target: Element } & Record<string, unknown>;

/** Stands in for the observers that jsdom lacks; a test makes the reports itself. */
function createFakeObserver(name: string) {
  const observers = new Set<FakeObserver>();

  class FakeObserver {
    nodes = new Set<Element>();
    /** Observed anew, and so owed a report. */
    freshNodes = new Set<Element>();
    callback: (entries: Entry[]) => void;

    constructor(callback: (entries: Entry[]) => void) {
      this.callback = callback;
      observers.add(this);
    }

    observe(node: Element) {
      this.nodes.add(node);
      this.freshNodes.add(node);
    }

    unobserve(node: Element) {
      this.nodes.delete(node);
      this.freshNodes.delete(node);
    }

    disconnect() {
      this.nodes.clear();
      this.freshNodes.clear();
    }
  }

  function report(...entries: Entry[]) {
    for (const { nodes, callback } of observers) {
      const own = entries.filter(({ target }) => nodes.has(target));
      if (own.length > 0) act(() => callback(own));
    }
  }

  return {
    install() {
      vi.stubGlobal(name, FakeObserver);
      onTestFinished(() => void vi.unstubAllGlobals());
    },
    report,
    /** What a browser does in its next frame. */
    reportFreshNodes() {
      const targets = [...observers].flatMap(({ freshNodes }) => [...freshNodes]);
      for (const { freshNodes } of observers) freshNodes.clear();
      report(...targets.map((target) => ({ target, contentRect: target.getBoundingClientRect() })));
    },
  };
}

export const fakeResizeObserver = createFakeObserver('ResizeObserver');
export const fakeIntersectionObserver = createFakeObserver('IntersectionObserver');
