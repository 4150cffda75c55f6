#pragma once
#include <QString>
#include <QStringList>
#include <QVariant>

namespace kest::qtquick {

/// The text cards of the second screen, numbered from 0. Each has its own place and size to return to.
const QStringList &defaultMarqueeTexts();
QVariantList defaultTextFieldFontSizes();
QVariantList defaultTextFieldXPositions();
QVariantList defaultTextFieldYPositions();

/// Cut to what the room can read, then trimmed.
QString normalizeMarqueeText(const QString &text);
double clampAudienceTextFieldFontSize(int index, double size);
int clampAudienceTextFieldX(int index, double x);
int clampAudienceTextFieldY(int index, double y);

/// Each changes the card in its lists; false when there is no such card, or nothing to move.
bool setTextFieldFontSizeAt(QVariantList &sizes, int index, double size);
bool setTextFieldPositionAt(QVariantList &xs, QVariantList &ys, int index, double x, double y);
bool resetTextFieldPositionAt(QVariantList &xs, QVariantList &ys, int index);

} // namespace kest::qtquick
