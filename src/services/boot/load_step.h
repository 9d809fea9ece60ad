#pragma once

#include "framework/engine/engine.h"
#include "framework/injected.h"
#include "services/boot/simple_load_step.h"

namespace game {

class WebDownload;

/// A step of the start-up that is a component of the boot object. It ends with `Complete`, or with `Fail`: then the
/// start-up stops there, and an event tells what happened.
class LoadStep : public Behaviour, public ILoadStep {
 public:
  using Behaviour::Start;
  void Start(std::function<void()> done) override;
  void Complete();
  void OnDestroy() override { continuation = nullptr; }  // it holds the loader, and that holds this step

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
  void SendFailure() {  // without a line in the log
    EngineService->GetEngine().ScheduleEvent(FailureEvent(), EndDownload());
  }

  static inline Injected<IEngineService> EngineService;
  FIELDS(Behaviour)
  std::shared_ptr<WebDownload> Download;  // of steps that fetch something

 protected:
  virtual void Run() = 0;                             // begins the work
  virtual bool EndsWithRun() const { return false; }  // else the step calls Complete

 private:
  void Report(std::string_view message, std::exception_ptr error);
  IEntity& EndDownload();  // gives the entity that hears of the failure

  std::function<void()> continuation;
  bool hasFailed = false;
};

}  // namespace game
