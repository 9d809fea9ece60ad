/*
 * Makes clips on one worker, which takes names from a queue. Short clips are queued at the start;
 * Want puts a clip at the front, including a long one. The mutex guards the queue and begun, where
 * a name is entered before its synthesis, so no clip is made twice.
 */
#include "platform/sound/clip_shelf.h"

#include <utility>

#include "platform/machine/workers.h"
#include "platform/sound/clip_maker.h"
#include "platform/sound/clip_recipe.h"

namespace platform {

ClipShelf::ClipShelf(const SoundBook& book, Taker take) : book(book), take(std::move(take)) {
  for (const auto& [name, recipe] : book.Clips) {
    if (recipe.Seconds <= LongestInAdvance) queue.push_back(name);
  }
  work = Workers::Begin([this] { Work(end.get_token()); });
}

ClipShelf::~ClipShelf() { end.request_stop(); }

void ClipShelf::Want(const std::string& name) {
  const std::lock_guard lock(mutex);
  if (begun.contains(name) || !book.Clips.contains(name)) return;
  std::erase(queue, name);
  queue.push_front(name);
  isWanted.notify_one();
}

void ClipShelf::Work(const std::stop_token& stop) {
  std::unique_lock lock(mutex);
  while (isWanted.wait(lock, stop, [this] { return !queue.empty(); }) && !stop.stop_requested()) {
    const std::string name = std::move(queue.front());
    queue.pop_front();
    begun.insert(name);
    // Synthesis runs without the lock, so Want need not wait for it.
    lock.unlock();
    const ClipSamples clip = MakeClip(book.Clips.at(name), stop);
    if (!stop.stop_requested()) take(name, clip);
    lock.lock();
  }
}

}  // namespace platform
