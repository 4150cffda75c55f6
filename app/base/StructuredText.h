#pragma once
#include "kest_velt.h"

#include <QByteArray>

namespace kest::qtquick {

/// A JSON or GCF document in one of the `KEST_VELT_FORMAT_…` forms; empty when the converter refuses it.
QByteArray convertedDocument(const QByteArray &text, uint32_t format);

} // namespace kest::qtquick
