/*
 * Inserts the applications of four organizations, and then what people have done with them:
 * collaborations, stars and recently opened ones. Those later rows refer to applications by id, so
 * the applications are added before them. Groups exist for 'harbour' and are inserted ahead of the
 * applications that may name one.
 */
import type { Platform } from '../platform.ts'
import {
  archiveApplications,
  bakeryApplications,
  collaborations,
  colours,
  harbourApplications,
  harbourGroups,
  icons,
  logisticsApplications,
  type DemoApplication,
} from './applications.ts'
import type { PersonId } from './people.ts'

export function seedApplications(platform: Platform): void {
  const { db, now } = platform
  for (const [id, name] of Object.entries(harbourGroups)) {
    db.insert('applicationGroups', { id, organizationId: 'harbour', name })
  }
  // The person given here is recorded as owner and last editor, and has the OWNER role of that
  // organization in organizations.ts.
  addApplications(platform, 'harbour', 'grace', harbourApplications)
  addApplications(platform, 'bakery', 'priya', bakeryApplications)
  addApplications(platform, 'logistics', 'chikeung', logisticsApplications)
  addApplications(platform, 'archive', 'priya', archiveApplications)

  for (const applicationId of collaborations.applications) {
    db.insert('collaborations', { applicationId, userId: collaborations.user })
  }
  for (const applicationId of ['orders', 'stock', 'leave']) {
    db.insert('starredApplications', { userId: 'grace', applicationId })
  }
  ;['customers', 'stock', 'orders'].forEach((applicationId, index) => {
    // The added index keeps the times distinct: 'customers' is the oldest and 'orders', two
    // milliseconds later, the most recent.
    db.insert('openedApplications', { userId: 'grace', applicationId, openedAt: now().getTime() + index })
  })
}

function addApplications(
  { db, now }: Platform,
  teamId: string,
  owner: PersonId,
  applications: DemoApplication[],
) {
  for (const { id, name, icon, colour, group, description = '' } of applications) {
    // A missing group is stored as null, while an icon or colour that is not in its table becomes
    // an empty text instead of an error.
    db.insert('applications', {
      id,
      teamId,
      groupId: group ?? null,
      name,
      description,
      icon: icons[icon] ?? '',
      iconColor: colours[colour] ?? '',
      ownerBy: owner,
      lastModifiedBy: owner,
      lastModifiedAt: now().toISOString(),
    })
    // Other seeds build on this id pattern: seedReports puts its page into 'invoices-main'.
    db.insert('sections', { id: `${id}-main`, applicationId: id, name: '', defaultFlag: true, position: 0 })
  }
}
