#pragma once

#include "platform/base/ArrayListT.h"
#include "platform/base/Timer.h"
#include "platform/controls/Button.h"
#include "platform/media/Player.h"
#include "platform/ui/Container.h"

/// The app is written in the platform's vocabulary throughout.
namespace ocarina {

using namespace Tizen::Base;
using namespace Tizen::Base::Collection;
using namespace Tizen::Base::Runtime;
using namespace Tizen::Graphics;
using namespace Tizen::Media;
using namespace Tizen::Ui;
using namespace Tizen::Ui::Controls;

namespace Result = Tizen::Result;
using Tizen::IsFailed;

} // namespace ocarina
