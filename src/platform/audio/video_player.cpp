/*
 * Plays videos by counting time instead of decoding frames. Prepare and Play put a player on a
 * list that belongs to the run, and RunFilms goes through that list, advances the players that
 * play, finishes preparations, and then drops players that do neither. A player plays only while
 * playing is wanted and the prepared clip is still its current Clip.
 */
#include "platform/audio/video_player.h"

#include <algorithm>
#include <cmath>

#include "platform/audio/audio_source.h"
#include "platform/audio/frame_steps.h"
#include "platform/core/debug.h"
#include "platform/core/per_run.h"
#include "platform/core/time.h"
#include "platform/graphics/render_texture.h"

namespace platform {

static PerRun<std::vector<Ref<VideoPlayer>>> busyPlayers;  // players that prepare or play

static void Enlist(VideoPlayer& player) {
  auto& players = busyPlayers.Get();
  if (std::find(players.begin(), players.end(), &player) == players.end()) players.push_back(player);
}

void VideoPlayer::Prepare() {
  if (IsPrepared() || preparingSince >= 0) return;
  preparingSince = Time::FrameCount();
  Enlist(*this);
}

void VideoPlayer::Play() {
  if (!isActive || !Enabled()) {
    Debug::LogWarning("The video player of " + Name() + " is disabled and cannot play", this);
    return;
  }
  isPlayWanted = true;
  Prepare();
  // Prepare returns early for a prepared clip, so the player has to join the list here as well.
  Enlist(*this);
}

void VideoPlayer::Stop() {
  isPlayWanted = false;
  time = 0;
}

bool VideoPlayer::IsPlaying() const { return isPlayWanted && IsPrepared(); }

Ref<Texture> VideoPlayer::Picture() const {
  if (!IsPlaying() || Clip->Pictures.empty()) return nullptr;
  const auto count = static_cast<double>(Clip->Pictures.size());
  // With 4 pictures in 8 seconds, second 5 gives 2.5 and so picture 2. The clamp keeps the index
  // at the last picture.
  const auto index = static_cast<std::size_t>(std::clamp(time / Clip->Length * count, 0.0, count - 1));
  return Clip->Pictures[index];
}

Ref<AudioSource> VideoPlayer::GetTargetAudioSource(int track) const {
  auto found = sounds.find(track);
  return found == sounds.end() ? nullptr : found->second;
}

void VideoPlayer::Activated() {
  isActive = true;
  if (PlayOnAwake && Enabled()) Play();
}

void VideoPlayer::Deactivated() {
  isActive = false;
  Stop();
}

void VideoPlayer::OnDisable() { Stop(); }

void VideoPlayer::FinishPreparing() {
  if (!Clip || preparingSince >= Time::FrameCount()) return;  // without a clip, keep waiting: it can be set later
  preparingSince = -1;
  prepared = Clip;
  PrepareCompleted.Invoke(this);
}

void VideoPlayer::Advance(double seconds) {
  if (TargetTexture) TargetTexture->Create();  // as if the video was drawn into it
  time += seconds;
  constexpr double rounding = 1e-6;
  if (time + rounding < Clip->Length) return;
  // The overshoot is kept: a looping clip of 10 seconds that reaches 10.02 goes on at 0.02.
  time = Loop && Clip->Length > 0 ? std::fmod(time, Clip->Length) : 0;
  // Set before the event, so that a listener can call Play or Stop with lasting effect.
  isPlayWanted = Loop;
  LoopPointReached.Invoke(this);
}

void RunFilms(double seconds) {
  const auto players = *busyPlayers;  // a copy, because callbacks change the list
  for (const auto& player : players) {
    // Advancing comes before preparing, so a video that becomes ready in this step begins at time
    // 0.
    if (player && player->IsPlaying()) Guarded(player, [&] { player->Advance(seconds); });
    if (player && player->preparingSince >= 0) Guarded(player, [&] { player->FinishPreparing(); });
  }
  std::erase_if(busyPlayers.Get(),
                [](const auto& player) { return !player || (!player->IsPlaying() && player->preparingSince < 0); });
}

}  // namespace platform
