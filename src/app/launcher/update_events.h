#pragma once

#include "framework/event.h"

namespace game {

struct UpdateStartedEvent : EcsEvent {};  // the download of the new build begins
struct UpdateLaunchEvent : EcsEvent {};   // the new build starts, and replaces this one
struct UpdateFailedEvent : EcsEvent {
  std::string ReadOnlyFolder;  // empty if the update failed for another reason
};

}  // namespace game
