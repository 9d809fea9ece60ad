#include "platform/graphics/camera_listener.h"

#include "platform/core/per_run.h"
#include "platform/graphics/listeners.h"

namespace platform {
namespace {

std::vector<CameraListener*>& All() {  // few objects listen, so this is faster than a search of all objects
  static PerRunState<std::vector<CameraListener*>> listeners;
  return *listeners;
}

}  // namespace

CameraListener::CameraListener() { All().push_back(this); }
CameraListener::~CameraListener() { std::erase(All(), this); }

std::vector<Ref<CameraListener>> AllCameraListeners() { return {All().begin(), All().end()}; }

}  // namespace platform
