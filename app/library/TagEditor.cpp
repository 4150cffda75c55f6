#include "library/TagEditor.h"

namespace kest::qtquick {

void TagEditor::showFileEditor() {}

void TagEditor::hideFileEditor() {}

void TagEditor::loadFileEditorFolder(const QString &) {}

void TagEditor::selectFileEditorFile(int) {}

QString TagEditor::fileEditorTagPreview(int)
{
    return {};
}

bool TagEditor::saveFileEditorTag(const QString &, const QString &, const QString &, const QString &, const QString &,
                                  const QString &, const QString &)
{
    return {};
}

} // namespace kest::qtquick
