/*
 * Collects a record of each draw in the order of the calls, completed with the state at that
 * moment.
 */
#include "platform/graphics/draw_log.h"

#include <algorithm>

#include "platform/graphics/camera.h"
#include "platform/graphics/drawing.h"
#include "platform/graphics/frame_steps.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"
#include "platform/graphics/shader.h"

namespace platform {

static PerRun<std::vector<DrawRecord>> records;

void ForgetDraws() { records->clear(); }

void DrawRecord::TakeMaterial() {
  // Without a material, values that the caller set stay, as for a dispatch.
  if (!Material) return;
  Shader = Material->Shader();
  Values = Material->Values();
  Keywords = Material->Keywords();
}

const std::vector<DrawRecord>& DrawLog::Records() { return records.Get(); }

int DrawLog::Count(DrawKind kind) {
  return static_cast<int>(std::count_if(records->begin(), records->end(), [&](auto& r) { return r.Kind == kind; }));
}

void DrawLog::Add(DrawRecord record) {
  if (!Recording) return;
  // A shader that is already set marks values copied earlier, when a command buffer was recorded.
  // Copying again would replace them with the present ones.
  if (!record.Shader) record.TakeMaterial();
  if (!record.Camera) record.Camera = Camera::Current();
  record.RandomWriteTargets = Graphics::RandomWriteTargets();
  records->push_back(std::move(record));
}

}  // namespace platform
