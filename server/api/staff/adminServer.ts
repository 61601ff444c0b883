import { basename } from 'node:path';
import { z } from 'zod';
import {
  announcementMaxChars,
  releaseNoteItemMaxChars,
  releaseNoteMaxItems,
  releaseVersionMaxChars,
} from '#rules/administrativeDefaults.ts';
import { contentTypeOf, harmlessHeaders } from '../../files/contentType.ts';
import { probeDownloadHost } from '../../files/downloadHost.ts';
import { requestOrigin } from '../../files/origin.ts';
import { cancelMatchesDuringLockdown } from '../../matches/lockdown.ts';
import { Refusal } from '../../refusal.ts';
import { findCity, listCities, provinceOrRefuse, provinces } from '../../seed/places.ts';
import { changeSettings, readSettings } from '../../settings.ts';
import { createCpuMeter } from '../../staff/cpuMeter.ts';
import { serverFiles, uploadedFiles } from '../../staff/files.ts';
import { measureServer } from '../../staff/metrics.ts';
import type { City } from '../../store/games.ts';
import type { RouteFamily } from '../api.ts';

const switchedMessage = z.object({
  enabled: z.boolean(),
  message: z.string().trim().max(announcementMaxChars),
});
const release = z.object({
  version: z.string().trim().min(1).max(releaseVersionMaxChars),
  changelog: z.array(z.string().trim().max(releaseNoteItemMaxChars)).max(releaseNoteMaxItems),
  softUpdateEnabled: z.boolean(),
});

const addSettings: RouteFamily = (api, context) => {
  const { alarms, store } = context;
  const readRelease = () => release.parse(readSettings(store));

  api.admin('GET', '/admin/lockdown', () => readSettings(store).lockdown);
  api.admin('PATCH', '/admin/lockdown', ({ body }) => {
    const lockdown = { ...readSettings(store).lockdown, ...body(switchedMessage.partial()) };
    const isClosing = lockdown.enabled && !readSettings(store).lockdown.enabled;
    const saved = changeSettings(store, { lockdown }).lockdown;
    if (isClosing) alarms.runNow('lockdown', () => cancelMatchesDuringLockdown(context));
    return saved;
  });

  api.admin('GET', '/admin/announcement', () => readSettings(store).announcement);
  api.admin('PATCH', '/admin/announcement', ({ body }) => {
    const announcement = { ...readSettings(store).announcement, ...body(switchedMessage.partial()) };
    if (announcement.enabled && !announcement.message) {
      throw new Refusal('برای فعال‌سازی اطلاع‌رسانی باید پیام وارد شود');
    }
    return changeSettings(store, { announcement }).announcement;
  });

  api.admin('GET', '/admin/release', readRelease);
  api.admin('PATCH', '/admin/release', ({ body }) => {
    changeSettings(store, body(release.partial()));
    return readRelease();
  });
};

const invalidName = 'City name is invalid';
const cityName = z.string(invalidName).trim().min(2, invalidName).max(64, invalidName);

const addLocations: RouteFamily = (api, { store }) => {
  const cityOrRefuse = (id: string) => {
    const city = store.cities.get(id);
    if (!city) throw new Refusal('City not found', 404);
    return city;
  };

  function save(city: City) {
    const namesake = findCity(store, city.provinceId, city.name);
    if (namesake && namesake.id !== city.id) throw new Refusal('این شهر در فهرست هست.', 409);
    store.cities.put(city);
    return { id: Number(city.id), name: city.name };
  }

  api.admin('GET', '/admin/locations/provinces', () => [...provinces]);
  api.admin('GET', '/admin/locations/provinces/:provinceId/cities', ({ param }) =>
    listCities(store, provinceOrRefuse(param('provinceId')).id),
  );
  api.admin('POST', '/admin/locations/cities', ({ body }) => {
    const { name, provinceId } = body(z.object({ provinceId: z.number('Invalid province'), name: cityName }));
    const lastId = Math.max(0, ...[...store.cities.all()].map(({ id }) => Number(id)));
    return save({ id: String(lastId + 1), provinceId: provinceOrRefuse(String(provinceId)).id, name });
  });

  /** The profiles of its people hold the city's name, so they change too. */
  api.admin('PATCH', '/admin/locations/cities/:cityId', ({ body, param }) => {
    const city = cityOrRefuse(param('cityId'));
    const { name } = body(z.object({ name: cityName }));
    const province = provinceOrRefuse(String(city.provinceId)).name;
    return store.change(() => {
      for (const user of [...store.users.all()]) {
        if (user.province === province && user.city === city.name) store.users.put({ ...user, city: name });
      }
      return save({ ...city, name });
    });
  });
  api.admin('DELETE', '/admin/locations/cities/:cityId', ({ param }) => {
    store.cities.delete(cityOrRefuse(param('cityId')).id);
    return {};
  });
};

const folderQuery = z.object({ path: z.string().default('') });
const file = z.object({ path: z.string() });

const addFiles: RouteFamily = (api, context) => {
  const uploaded = uploadedFiles(context);
  const own = serverFiles(context.options.dataFolder);

  api.staff('GET', '/admin/system/ftp-browse', ({ query, request }) =>
    uploaded.list(query(folderQuery).path, requestOrigin(request)),
  );
  api.staff('POST', '/admin/system/ftp-delete', async ({ body, user }) => {
    await uploaded.remove(body(file).path, user);
    return {};
  });

  api.staff('GET', '/admin/system/fs-browse', ({ query, request }) =>
    own.list(query(folderQuery).path, requestOrigin(request)),
  );
  api.staff('POST', '/admin/system/fs-delete', ({ body }) => {
    own.remove(body(file).path);
    return {};
  });
  api.staff('GET', '/admin/system/fs-content', ({ query, reply }) => {
    const { path } = query(file);
    const content = own.read(path);
    return reply
      .headers({ ...harmlessHeaders, 'Cache-Control': 'no-store' })
      .type(contentTypeOf(basename(path)))
      .send(content);
  });
};

/** Settings of the whole app, its cities and files, and the state of the machine that it runs on. */
export const adminServer: RouteFamily = (api, context) => {
  const cpu = createCpuMeter(context.alarms);

  api.admin('GET', '/admin/system/metrics', ({ query, request }) => {
    const { includeFtp } = query(z.object({ includeFtp: z.coerce.number().optional() }));
    return measureServer(context, cpu, request, includeFtp !== 0);
  });
  api.admin('GET', '/admin/system/connectivity-probe', ({ reply, request }) => {
    reply.header('Cache-Control', 'no-store');
    return probeDownloadHost(context.options, request);
  });
  api.admin('GET', '/admin/sms/credit', () => context.outside.readSmsCredit());

  addSettings(api, context);
  addLocations(api, context);
  addFiles(api, context);
};
