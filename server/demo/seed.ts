/*
 * Writes the whole demo into the database: people, organizations and departments here, the rest
 * through the seed functions of the neighbouring files. These share nothing but the platform and
 * find each other's rows by fixed ids, such as 'harbour' or 'grace'. That is why the order of the
 * calls matters, and why the platform has to be empty: a second run would insert the same ids
 * again.
 */
import { hashPassword } from '../users/passwords.ts'
import type { Platform } from '../platform.ts'
import { departments, jobs, organizations } from './organizations.ts'
import { emailOf, password, people, type Person } from './people.ts'
import { emblem, portrait } from './pictures.ts'
import { seedWorksheets } from './applications/seedWorksheets.ts'
import { seedApplications } from './seedApplications.ts'
import { seedColleagues } from './seedColleagues.ts'
import { seedMessages } from './seedMessages.ts'
import { seedProcesses } from './seedProcesses.ts'
import { seedReports } from './seedReports.ts'
import { seedShares } from './seedShares.ts'
import { seedTools } from './seedTools.ts'
import { storePicture } from './storePicture.ts'

/** Fills an empty platform with the demo. */
export function seedDemo(platform: Platform): void {
  // People and organizations go first, because the later steps refer to their ids.
  seedPeople(platform)
  seedOrganizations(platform)
  seedDepartments(platform)
  seedColleagues(platform)
  seedApplications(platform)
  seedWorksheets(platform)
  seedReports(platform)
  seedMessages(platform)
  // Needs the records to be there: a history whose record cannot be found is skipped without an
  // error, so an earlier call would quietly leave out the runs.
  seedProcesses(platform)
  seedShares(platform)
  seedTools(platform)
}

function seedPeople({ db, now }: Platform) {
  // Computed once outside the loop, so all of them share one hash.
  const hash = hashPassword(password)
  // The type argument widens the entries to Person; without it hasLongHair could not be read from
  // people who do not set it.
  const entries = Object.entries<Person>(people)
  entries.forEach(([id, { nickname, mobile, languageType, hasLongHair }], index) => {
    db.insert('users', {
      id,
      nickname,
      languageType,
      mobilePrefix: '852',
      mobile,
      email: emailOf(id),
      password: hash,
      // One has no picture: the client shows a letter there.
      avatar: id === 'noah' ? null : storePicture(db, `avatar-${id}`, portrait(index, hasLongHair)),
      createdAt: now().toISOString(),
    })
  })
}

function seedOrganizations({ db, now }: Platform) {
  const start = now().getTime()
  Object.entries(organizations).forEach(([id, { members, logo, ...organization }], index) => {
    // One millisecond apart, so that sorting by creation time gives the order of the list:
    // 'harbour' at start, 'bakery' at start + 1.
    const createdAt = new Date(start + index).toISOString()
    db.insert('organizations', {
      id,
      ...organization,
      logo: logo ? storePicture(db, `logo-${id}`, emblem(logo)) : null,
      createdAt,
    })
    // The codes are taken out of the role because they are stored as JSON text; a role without
    // them is stored as '[]'. What remains of the role is spread into the row as it is.
    for (const [userId, { operationCodes = [], ...role }] of Object.entries(members)) {
      db.insert('memberships', {
        organizationId: id,
        userId,
        ...role,
        operationCodes: JSON.stringify(operationCodes),
        lastModifiedAt: createdAt,
      })
    }
  })
}

function seedDepartments({ db }: Platform) {
  // A department without a parent gets an explicit null. Members are left out of the row and
  // become rows of their own.
  for (const { members, parentId = null, ...department } of departments) {
    db.insert('departments', { ...department, parentId, organizationId: 'harbour' })
    for (const userId of members) db.insert('departmentMembers', { departmentId: department.id, userId })
  }
  jobs.forEach((name, index) =>
    db.insert('jobs', { id: `job-${index + 1}`, organizationId: 'harbour', name }),
  )
}
