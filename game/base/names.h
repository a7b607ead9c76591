// The game calls the engine's things by their plain names.
#pragma once

namespace engine {}
namespace game {
using namespace engine;
}
