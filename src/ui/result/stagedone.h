#pragma once
#include "ui/basescene.h"
#include "ui/result/stageaccount.h"
namespace qv::ui { class StageDone : public BaseScene { public: explicit StageDone(stageaccount::Account) : BaseScene("stagedone") {} }; }
