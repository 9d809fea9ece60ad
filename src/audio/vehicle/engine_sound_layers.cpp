/*
 * Turns engine speed and load into the gain of each recording. Init passes from the band to its
 * layers and gives each layer a strategy, which applies the gain to the source. Start and Stop
 * take the same way down, while the strategy calls back into BandGain, which multiplies a factor
 * for speed by one for load.
 */
#include "audio/vehicle/engine_sound_layers.h"

#include "audio/vehicle/engine_sound_driver.h"
#include "audio/vehicle/engine_sound_output.h"
#include "platform/core/mathf.h"

namespace game {

REGISTER(EngineSoundBand);
REGISTER(EngineSoundOnLoadLayer);
REGISTER(EngineSoundOffLoadLayer);

void EngineSoundBand::Init(EngineSoundDriver& newDriver, float lowTarget, float highTarget, float overlap) {
  driver = newDriver;
  float share = Mathf::Clamp01(overlap);
  low = Centre + (lowTarget - Centre) * share;
  high = Centre + (highTarget - Centre) * share;
  LayerA->Init(*this);
  LayerB->Init(*this);
}
void EngineSoundBand::Start(float level) {
  LayerA->Start(level);
  LayerB->Start(level);
}
void EngineSoundBand::Stop() {
  LayerA->Stop();
  LayerB->Stop();
}

template <class Selected, class Other>
static Ref<EngineSoundStrategy> Choose(GameObject& object) {
  if (Ref<Other> other = object.GetComponent<Other>()) Object::DestroyImmediate(other);
  Ref<Selected> selected = object.GetComponent<Selected>();
  return selected ? selected : object.AddComponent<Selected>();
}

void EngineSoundLayer::Init(EngineSoundBand& newBand) {
  band = newBand;
  centre = newBand.Centre;
  EngineSoundDriver& driver = *newBand.Driver();
  GameObject& object = *GetGameObject();
  strategy = driver.OutputStrategyFlag ? Choose<EngineSoundFilterStrategy, EngineSoundVolumeStrategy>(object)
                                       : Choose<EngineSoundVolumeStrategy, EngineSoundFilterStrategy>(object);
  strategy->Init(driver, *this, newBand);
}

void EngineSoundLayer::Reset() {
  Source->Stop();
  Silent = false;
  level = 1;
  const bool isOwn = band->Driver()->PrimaryMix();
  // For other engines, CrossfadeGain is 0 up to a smoothed load of 0.49 and 1 from 0.99. At 0.5,
  // the value under the root is 0.5 * 2 - 0.98 = 0.02.
  fadeFloor = isOwn ? 0 : 0.98f;
  fadeCeiling = isOwn ? 1 : 2;
  Source->Priority = 128;
}
void EngineSoundOnLoadLayer::Reset() {
  EngineSoundLayer::Reset();
  Source->OutputAudioMixerGroup = Band()->Driver()->PrimaryMix() ? PrimaryGroup : SecondaryGroup;
}

void EngineSoundLayer::Start(float newLevel) {
  // Level and Silent are set before Play, since the volume strategy reads the level there and may
  // set Silent again.
  level = newLevel;
  Silent = false;
  strategy->Play();
}
void EngineSoundLayer::Stop() {
  Silent = false;
  strategy->Pause();
}

// The two kinds of layer take the root of this and of 1 minus this, so the squares of their gains
// add up to 1.
float EngineSoundLayer::CrossfadeGain(float load) const {
  float share = Mathf::Clamp01(load);
  float smooth = 3 * share * share - 2 * share * share * share;
  return std::sqrt(Mathf::Clamp01(smooth * fadeCeiling - fadeFloor));
}
float EngineSoundLayer::BandPosition(float rpm) const { return (rpm - band->Low()) / (band->High() - band->Low()); }
float EngineSoundLayer::BandGain(float rpm, float load) const {
  float rise = BandPosition(rpm);
  // Outside the band this would be the root of a negative number, so the strategies check Contains
  // first. In a band from 1000 to 3000 with its centre at 2000, 1500 and 2500 both give sqrt(0.25)
  // = 0.5.
  return std::sqrt(rpm >= centre ? 1 - rise : rise) * CrossfadeGain(load);
}

}  // namespace game
