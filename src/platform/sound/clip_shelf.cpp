#include "platform/sound/clip_shelf.h"

#include <utility>

#include "platform/machine/workers.h"
#include "platform/sound/clip_recipe.h"

namespace platform {

ClipShelf::ClipShelf(const SoundBook& book) : book(book) {
  for (const auto& [name, recipe] : book.Clips) {
    if (recipe.Seconds <= LongestInAdvance) queue.push_back(name);
  }
  work = Workers::Begin([this] { Work(end.get_token()); });
}

ClipShelf::~ClipShelf() { end.request_stop(); }

std::optional<ClipSamples> ClipShelf::Take(const std::string& name) {
  const std::lock_guard lock(mutex);
  if (auto clip = finished.extract(name)) return std::move(clip.mapped());
  if (name != inWork && book.Clips.contains(name)) {
    std::erase(queue, name);
    queue.push_front(name);
    isWanted.notify_one();
  }
  return {};
}

void ClipShelf::Work(const std::stop_token& stop) {
  std::unique_lock lock(mutex);
  while (isWanted.wait(lock, stop, [this] { return !queue.empty(); }) && !stop.stop_requested()) {
    inWork = queue.front();
    queue.pop_front();
    const ClipRecipe& recipe = book.Clips.at(inWork);
    lock.unlock();
    ClipSamples clip = MakeClip(recipe, stop);
    lock.lock();
    finished[std::exchange(inWork, {})] = std::move(clip);
  }
}

}  // namespace platform
