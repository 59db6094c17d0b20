#pragma once
// --check-content: loads everything that content holds and names each problem with file and place.

#include "engine/play/program.h"

namespace engine {

int CheckContent(ProgramOptions options);  // the program's exit code: 0 when all is well

}  // namespace engine
