/*
 * Draws the first page of the PDF it gets as worker data and posts the raw bitmap with its size to
 * the parent thread.
 */
import { parentPort, workerData } from 'node:worker_threads';
import { PDFiumLibrary } from '@hyzyla/pdfium';

/** In pixels. */
const LONGER_SIDE = 1600;

const library = await PDFiumLibrary.init();
const page = (await library.loadDocument(workerData)).getPage(0);
const { originalWidth, originalHeight } = page.getOriginalSize();
/**
 * A page of 800 by 400 gets the scale 2 and comes out as 1600 by 800.
 */
const scale = LONGER_SIDE / Math.max(originalWidth, originalHeight);
const { data, width, height } = await page.render({ scale, render: 'bitmap' });
parentPort?.postMessage({ data, width, height });
