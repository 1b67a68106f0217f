import { createMemoryHistory } from '@tanstack/react-router';
import { describe, expect, it, vi } from 'vitest';
import { AppNavigation, parentOf } from './appNavigation';

describe('parentOf', () => {
  it.each([
    ['/1001/markets/EURUSD', '/1001/markets'],
    ['/1001/portfolio/history/900001', '/1001/portfolio'],
    ['/trading-accounts/1001/deposits/3/new', '/trading-accounts/1001/deposits'],
    ['/profile-details/delete', '/profile-details'],
    ['/profile-details', '/trading-accounts'],
    ['/change-password/phone', '/profile-details'],
    ['/login', '/'],
    ['/nowhere/at/all', '/'],
  ])('%s → %s', (path, parent) => expect(parentOf(path)).toBe(parent));
});

describe('AppNavigation', () => {
  const start = (path: string) => new AppNavigation(createMemoryHistory({ initialEntries: [path] }));
  const path = (navigation: AppNavigation) => navigation.history.location.pathname;

  it('returns the result of a closed page to its opener', async () => {
    const navigation = start('/1001/portfolio');
    const result = navigation.push<string>('/update');
    navigation.pop('th');
    expect(await result).toBe('th');
    expect(path(navigation)).toBe('/1001/portfolio');
  });

  it('opens a page once for several calls', async () => {
    const navigation = start('/1001/portfolio');
    const results = [navigation.push('/update?from=%2F'), navigation.push('/update?from=%2F')];
    navigation.pop('th');
    expect(await Promise.all(results)).toEqual(['th', 'th']);
    expect(path(navigation)).toBe('/1001/portfolio');
  });

  it('settles the result when the page is left in another way', async () => {
    const navigation = start('/start');
    const result = navigation.push('/login');
    navigation.reset('/1001/markets');
    expect(await result).toBeUndefined();
  });

  it('going forward to a page closes the chat', () => {
    const navigation = start('/start');
    void navigation.push('/login');
    navigation.pop();
    void navigation.push('/chat');
    navigation.history.forward();
    expect([path(navigation), navigation.overlays.top.value]).toEqual(['/login', undefined]);
  });

  it('hides a chat that the user leaves for another page, until they come back', () => {
    const navigation = start('/1001/markets');
    void navigation.push('/chat');
    void navigation.push('/1001/portfolio');
    expect([navigation.overlays.top.value, navigation.overlays.covered.value?.name]).toEqual([undefined, 'chat']);
    void navigation.push('/insights');
    navigation.pop();
    expect(navigation.overlays.top.value).toBeUndefined();
    navigation.pop();
    expect([navigation.overlays.top.value, navigation.overlays.covered.value]).toEqual(['chat', undefined]);
  });

  it('animates pages forwards and back, and switches tabs without animation', () => {
    const navigation = start('/1001/markets');
    const moves = [() => void navigation.push('/1001/markets/EURUSD'), () => navigation.pop(), () => navigation.reset('/insights')];
    const motions = moves.map((move) => {
      move();
      return navigation.motion;
    });
    expect(motions).toEqual(['open', 'return', undefined]);
  });

  it('a tab leads back to its own page instead of opening it twice', () => {
    const navigation = start('/1001/markets');
    for (const pages of [['/1001/markets/EURUSD'], ['/1001/markets/GBPUSD', '/1001/portfolio/1/edit']]) {
      for (const page of pages) void navigation.push(page);
      navigation.openTab('/1001/markets');
      expect([path(navigation), navigation.history.canGoBack(), navigation.motion]).toEqual(['/1001/markets', false, undefined]);
    }
    void navigation.push('/1001/markets/EURUSD');
    navigation.openTab('/insights');
    navigation.openTab('/1001/markets');
    expect(navigation.history.canGoBack()).toBe(false);
  });

  it('closes a page as usual after the browser has gone back past a tab', async () => {
    const navigation = start('/1001/markets');
    for (const page of ['/1001/markets/EURUSD', '/1001/portfolio/1/edit']) void navigation.push(page);
    navigation.openTab('/insights');
    navigation.history.back();
    const result = navigation.push('/update');
    navigation.pop('th');
    expect(await result).toBe('th');
    navigation.pop();
    expect([path(navigation), navigation.history.canGoBack()]).toEqual(['/1001/markets', false]);
  });

  it('shows the details of an error above the page, and the chat above both', () => {
    const navigation = start('/login');
    void navigation.push('/error', { error: 'the failure' });
    void navigation.push('/chat');
    const seen = [0, 1].map(() => {
      navigation.pop();
      return [path(navigation), navigation.overlays.details.value];
    });
    expect(seen).toEqual([
      ['/login', { error: 'the failure' }],
      ['/login', undefined],
    ]);
  });

  it('begins a session in place of the first page', () => {
    const navigation = start('/start');
    for (const page of ['/registration', '/registration/code', '/']) void navigation.push(page);
    navigation.restart('/1001/markets');
    expect([path(navigation), navigation.history.canGoBack()]).toEqual(['/1001/markets', false]);
  });

  it('goes one step further back if a page gives way to the one just left', () => {
    const navigation = start('/start');
    for (const page of ['/registration', '/registration/name', '/registration/verification-code']) void navigation.push(page);
    navigation.giveWay('/registration/verification-code');
    navigation.history.back();
    navigation.giveWay('/registration/verification-code');
    expect(path(navigation)).toBe('/registration');
  });

  it('opens the parent page if there is no previous one', () => {
    const navigation = start('/1001/markets/EURUSD');
    navigation.pop();
    expect(path(navigation)).toBe('/1001/markets');
  });

  it('keeps handed-over data out of the history, and deletes them on request', () => {
    const navigation = start('/start');
    void navigation.push('/login', { secret: 'Secret123' });
    const { state } = navigation.history.location;
    expect(JSON.stringify(state)).not.toContain('Secret123');
    expect(navigation.handover(state)).toEqual({ secret: 'Secret123' });
    navigation.forget();
    expect(navigation.handover(state)).toBeUndefined();
  });

  it('hands no data to a page that was opened before a reload', () => {
    vi.useFakeTimers();
    const before = start('/start');
    void before.push('/login', 'the old contact');
    vi.advanceTimersByTime(1000);
    const after = new AppNavigation(before.history);
    const old = after.history.location.state;
    void after.push('/login', 'the new contact');
    expect(after.handover(old)).toBeUndefined();
    vi.useRealTimers();
  });

  it('recognizes pages that a previous user has opened, and no tab leads back to them', () => {
    const navigation = start('/1001/markets');
    void navigation.push('/1001/markets/EURUSD');
    navigation.forget();
    navigation.reset('/start');
    void navigation.push('/1004/markets');
    navigation.openTab('/1001/markets');
    const seen = [navigation.isForeign];
    navigation.history.go(-2);
    seen.push(navigation.isForeign);
    navigation.reset('/1004/portfolio');
    seen.push(navigation.isForeign);
    expect(seen).toEqual([false, true, false]);
  });
});
