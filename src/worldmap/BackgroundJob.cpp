/*
 * Wraps the completion in a shared Action that the posted callback can reach only while m_done
 * still holds it.
 */
#include "worldmap/BackgroundJob.h"

#include "engine/device/Guarded.h"
#include "engine/device/Work.h"

void BackgroundJob::Launch(Action work, Action done) {
  m_done = std::make_shared<Action>([this, done = std::move(done)] {
    // Cleared first, so that `done` can launch the next task; `finish` keeps this closure alive
    // meanwhile.
    m_done = nullptr;
    done();
  });
  Engine::RunOnWorker([work = std::move(work), awaited = std::weak_ptr(m_done)] {
    Engine::Guarded(work);
    Engine::Post([awaited] {
      if (const std::shared_ptr<Action> finish = awaited.lock()) (*finish)();
    });
  });
}
