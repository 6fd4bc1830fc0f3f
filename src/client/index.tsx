import './scss/index.scss';
import { createRoot } from 'react-dom/client';
import { App } from './app/App.tsx';

const mountNode = document.getElementById('app');
if (mountNode) createRoot(mountNode).render(<App />);
