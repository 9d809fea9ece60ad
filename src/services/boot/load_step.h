#pragma once

#include "framework/engine/engine.h"
#include "framework/injected.h"
#include "services/boot/simple_load_step.h"

namespace game {

class WebDownload;

/// Runs a step of the start-up as a component of the boot object. The step ends with `Complete`, or with `Fail`, which
/// stops the start-up and sends an event.
class LoadStep : public Behaviour, public ILoadStep {
 public:
  using Behaviour::Start;
  void Start(std::function<void()> done) override;
  void Complete();
  // Breaks a cycle: the callback holds the loader, which holds this step.
  void OnDestroy() override { continuation = nullptr; }

  template <class FailureEvent>
  void Fail(std::string_view message) {
    Report(message, nullptr);
    SendFailure<FailureEvent>();
  }
  template <class FailureEvent>
  void FailWithException(std::string_view message, std::exception_ptr error) {
    Report(message, error);
    SendFailure<FailureEvent>();
  }
  template <class FailureEvent>
  void SendFailure() {  // without logging
    EngineService->GetEngine().ScheduleEvent(FailureEvent(), EndDownload());
  }

  static inline Injected<IEngineService> EngineService;
  FIELDS(Behaviour)
  std::shared_ptr<WebDownload> Download;  // null for steps that download nothing

 protected:
  virtual void Run() = 0;                             // starts the work
  virtual bool EndsWithRun() const { return false; }  // if false, the step calls Complete itself

 private:
  void Report(std::string_view message, std::exception_ptr error);
  IEntity& EndDownload();  // returns the entity that the failure event is sent to

  std::function<void()> continuation;
  bool hasFailed = false;
};

}  // namespace game
