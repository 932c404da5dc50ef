#pragma once

#include "base/runtime/PluggedIn.h"  // the ports of the battle: the program plugs them in before the first one starts
