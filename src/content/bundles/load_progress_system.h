/*
 * Connects a loading screen's components to the handlers that advance it. The same screen matches
 * different nodes as it gains components: ScheduleTick needs LoadTickWantedComponent, and Tick
 * needs BundleLoadProgress. Requests and jobs are passed to the handlers as lists, so the class
 * has no fields for them.
 */
#pragma once

#include "content/bundles/bundle_jobs.h"
#include "framework/system.h"

namespace game {

class BundleLoadProgress;
class LoadingScreenComponent;
struct LoadTickEvent;
struct LoadTickWantedComponent;

/// Updates the loading screen. If the progress stalls, logs the missing bundles and the workers.
class BundleLoadProgressSystem : public EntityLookup {
 public:
  static constexpr float StallDumpInterval = 120;  // seconds of real time

  struct ScreenNode : Node {
    Has<LoadingScreenComponent> Screen;
  };
  struct WantedNode : Node {
    Has<LoadingScreenComponent> Screen;
    Has<LoadTickWantedComponent> Wanted;
  };
  struct TickNode : Node {
    Has<LoadingScreenComponent> Screen;
    Has<BundleLoadProgress> Progress;
  };
  struct RequestNode : Node {
    Has<BundleLoadComponent> Load;
  };
  struct JobNode : Node {
    Has<BundleJobComponent> Job;
  };

  BundleLoadProgressSystem();
  void StartTracking(ComponentAddedEvent& event, ScreenNode& screen, All<NodeList<RequestNode>> requests);
  void ScheduleTick(ComponentAddedEvent& event, WantedNode& screen);
  void Tick(LoadTickEvent& event, TickNode& screen, All<NodeList<RequestNode>> requests, All<NodeList<JobNode>> jobs);

 private:
  // Static, so it cannot read or change the stall values below.
  static void Continue(IEntity& screen);
  bool CheckStall(float barValue, const BundleLoadProgress& progress, const NodeList<JobNode>& jobs);

  // One pair of values for the whole system, not one per screen: two loading screens at the same
  // time would share them.
  float lastBarValue = 0, lastBarChangeTime = 0;
};

}  // namespace game
