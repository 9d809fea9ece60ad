#include "platform/graphics/camera_listener.h"

#include <algorithm>

#include "platform/graphics/listeners.h"

namespace platform {
namespace {

std::vector<CameraListener*>& All() {  // few objects listen, so this is faster than a search of all objects
  static auto& listeners = *new std::vector<CameraListener*>;
  return listeners;
}

}  // namespace

CameraListener::CameraListener() { All().push_back(this); }
CameraListener::~CameraListener() { All().erase(std::find(All().begin(), All().end(), this)); }

std::vector<Ref<CameraListener>> AllCameraListeners() { return {All().begin(), All().end()}; }

}  // namespace platform
