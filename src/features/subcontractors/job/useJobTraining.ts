import { watch } from 'vue'
import { type Read, useRead } from '@/core/read/useRead'
import { entityService } from '@/core/records/entityService'
import { get } from '@/core/records/requests'
import type { RemoteTrainingStatusEntry, TrainingSpec } from './remoteTraining'
import type { JobForm } from './useJobForm'

export interface JobTraining {
  readonly spec: Read<TrainingSpec>
  /** An entry for each employee; read again after every change of the job. */
  readonly report: Read<RemoteTrainingStatusEntry[]>
}

/** The remote training that the stored job asks for, and how far its employees have got. */
export function useJobTraining(page: JobForm): JobTraining {
  const { job, screen } = page
  const specId = () => screen.isViewed && job.trainingSpecRef?._id
  const spec = useRead(specId, (id) =>
    entityService.queryById<TrainingSpec>('subcontractor-job-training-spec', id),
  )
  const report = useRead(
    () => specId() && job._id,
    (id) =>
      get<RemoteTrainingStatusEntry[]>(['subcontractor-job/remote-training-report', id], {
        cacheable: false,
      }),
  )
  watch(() => page.version, report.reload)
  return { spec, report }
}
