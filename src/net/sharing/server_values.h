#pragma once

#include "framework/framework.h"

namespace game {

/// Receives values of the server that belong to no entity. IServerValueSource passes them on.
class IServerValueSink {
 public:
  virtual ~IServerValueSink() = default;
  virtual void Set(std::shared_ptr<Described> value) = 0;
};

class IServerValueSource {
 public:
  virtual ~IServerValueSource() = default;
  EngineEvent<const std::shared_ptr<Described>&> Changed;  // in the game, always the ServerTimeValue
};

class ServerValueChannel : public IServerValueSink, public IServerValueSource {
 public:
  void Set(std::shared_ptr<Described> value) override;

 private:
  std::shared_ptr<Described> value;
};

}  // namespace game
