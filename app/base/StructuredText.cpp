#include "base/StructuredText.h"

namespace kest::qtquick {

QByteArray convertedDocument(const QByteArray &text, uint32_t format)
{
    QByteArray result;
    const auto keep = [](const char *bytes, uint64_t length, void *user) {
        static_cast<QByteArray *>(user)->append(bytes, qsizetype(length));
    };
    const bool converted = kest_velt_convert_structured(text.constData(), uint64_t(text.size()), format, keep, &result);
    return converted ? result : QByteArray();
}

} // namespace kest::qtquick
