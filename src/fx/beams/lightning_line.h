#pragma once

#include "framework/framework.h"

namespace platform {
class LineRenderer;
}

namespace game {

/// A bolt of lightning between two points. It changes several times a second. Its texture is a sheet of tiles.
class LightningLine : public Behaviour {
 public:
  enum Animation { None, RandomTile, NextTile, PingPong };

  Ref<GameObject> StartAnchor, EndAnchor;  // if null, the offset is in the line's own local space
  Vector3 StartOffset, EndOffset;
  int Subdivisions = 6;           // the bolt has 2^n segments; n is at most 8
  float RefreshInterval = 0.05f;  // seconds
  float Jitter = 0.15f;           // largest sideways movement, as a share of the length
  bool Paused = false;
  int TileRows = 1, TileColumns = 1;
  int FrameMode = PingPong;
  FIELDS(Behaviour, StartAnchor, EndAnchor, StartOffset, EndOffset, Subdivisions, RefreshInterval, Jitter, Paused,
         TileRows, TileColumns, FrameMode)

  void Rebuild();
  int Frame() const { return frame; }  // index of the visible tile

  void Awake() override;
  void OnEnable() override;
  void Update() override;

 private:
  Vector3 AnchorPosition(const Ref<GameObject>& anchor, const Vector3& offset) const;
  void GeneratePoints(const Vector3& start, const Vector3& end);
  void NextFrame();
  int PickTile(int count);
  static Vector3 RandomPerpendicular(const Vector3& direction);

  Ref<LineRenderer> line;
  std::vector<Vector3> points;
  float timer = 0;  // seconds until the next bolt
  int frame = 0, step = 1;
};

}  // namespace game
