import { beforeAll, expect, test } from 'vitest';
import type { JsonMap } from '../../core/json/json';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { choose, press, texts } from '../../ui/navigation/testStage';
import { openWindow } from '../testWindow';
