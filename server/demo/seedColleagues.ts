/*
 * Adds the many generated colleagues and the remaining departments to 'harbour', with one bulk
 * insert for each table. Pictures are stored first and then shared by id, so hundreds of users
 * need just twelve of them. Users and departments are written before the rows that link them.
 */
import type { Platform } from '../platform.ts'
import { listColleagues, moreDepartments } from './colleagues.ts'
import { emailOf } from './people.ts'
import { portrait } from './pictures.ts'
import { storePicture } from './storePicture.ts'

/** Half of them have a picture; a few pictures serve all. */
const pictures = 12

/** Makes Harbour Trading a large organization: hundreds of people in a tree of departments. */
export function seedColleagues({ db, now }: Platform): void {
  const organizationId = 'harbour'
  const colleagues = listColleagues()
  const start = now().getTime()
  // Odd numbers get long hair and even ones short; the avatar ids below count on this.
  for (let number = 0; number < pictures; number++)
    storePicture(db, `portrait-${number}`, portrait(number, number % 2 === 1))

  db.insertAll(
    'departments',
    moreDepartments.map(({ parentId = null, ...department }) => ({
      ...department,
      parentId,
      organizationId,
    })),
  )
  // Odd positions have no picture. An even position stays even after the remainder, and long hair
  // adds one: position 14 gives portrait-2, or portrait-3 with long hair. The highest is 10 + 1 =
  // 11, which fits as long as the number of pictures is even.
  db.insertAll(
    'users',
    colleagues.map(({ id, nickname, hasLongHair }, index) => ({
      id,
      nickname,
      avatar: index % 2 ? null : `portrait-${(index % pictures) + (hasLongHair ? 1 : 0)}`,
      mobilePrefix: '852',
      mobile: String(51_000_001 + index),
      email: emailOf(id),
      createdAt: new Date(start).toISOString(),
    })),
  )
  // Each is dated one minute before the previous one, starting a minute before now.
  db.insertAll(
    'memberships',
    colleagues.map(({ id }, index) => ({
      organizationId,
      userId: id,
      jobNumber: String(1001 + index),
      lastModifiedAt: new Date(start - (index + 1) * 60_000).toISOString(),
    })),
  )
  db.insertAll(
    'departmentMembers',
    colleagues.flatMap(({ id, departmentIds }) =>
      departmentIds.map((departmentId) => ({ departmentId, userId: id })),
    ),
  )
}
