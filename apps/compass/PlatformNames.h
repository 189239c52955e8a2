#pragma once

#include "platform/app/App.h"
#include "platform/base/Log.h"
#include "platform/base/Numbers.h"
#include "platform/controls/Form.h"

/// The app is written in the platform's vocabulary throughout.
namespace compass {

using namespace Tizen::Base;
using namespace Tizen::Base::Collection;
using namespace Tizen::Graphics;
using namespace Tizen::Ui;
using namespace Tizen::Ui::Controls;

namespace Result = Tizen::Result;
using Tizen::IsFailed;
using Tizen::App::AppRegistry;
using Tizen::App::UiApp;

} // namespace compass
