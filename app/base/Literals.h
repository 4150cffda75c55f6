#pragma once
// Texts are written u"…"_s and times 250ms.
#include <QString>

#include <chrono>

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;
