#pragma once
#include "ui/basescene.h"
#include "ui/result/stageaccount.h"
namespace qv::ui { class StageFailed : public BaseScene { public: explicit StageFailed(stageaccount::Account) : BaseScene("stageFailed") {} }; }
