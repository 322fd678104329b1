import { useImperativeHandle, useRef } from 'react'
import { StyleSheet, View } from 'react-native'
import { WebView } from 'react-native-webview'
import type { WebPageProps } from './webPageTypes'

const noErrorPage = () => <View />

export function WebPage({
  ref,
  html,
  baseUrl,
  script,
  autoplay = false,
  scrollbars = true,
  onMessage,
  mayLoad,
  mayStart,
  onOpenWindow,
  onFail,
}: WebPageProps) {
  const view = useRef<WebView>(null)
  useImperativeHandle(ref, () => ({ run: (code) => view.current?.injectJavaScript(code) }), [])
  return (
    <WebView
      ref={view}
      source={{ html, baseUrl }}
      injectedJavaScriptBeforeContentLoaded={script}
      style={styles.page}
      // Addresses outside this list go to the system unasked; `mayLoad` decides on all of them.
      originWhitelist={['*']}
      onMessage={({ nativeEvent: { data, url } }) => onMessage(data, url)}
      onShouldStartLoadWithRequest={({ url }) => mayLoad(url)}
      onLoadStart={({ nativeEvent: { url } }) => {
        if (!mayStart(url)) view.current?.stopLoading()
      }}
      onOpenWindow={({ nativeEvent: { targetUrl } }) => onOpenWindow(targetUrl)}
      onError={onFail}
      onHttpError={onFail}
      onRenderProcessGone={onFail}
      renderError={noErrorPage}
      mediaPlaybackRequiresUserAction={!autoplay}
      showsVerticalScrollIndicator={scrollbars}
      showsHorizontalScrollIndicator={scrollbars}
      applicationNameForUserAgent="TavikApp"
      overScrollMode="never"
      textZoom={100}
      allowsFullscreenVideo={false}
      setBuiltInZoomControls={false}
      setDisplayZoomControls={false}
      thirdPartyCookiesEnabled={false}
      geolocationEnabled={false}
      allowFileAccess={false}
      saveFormDataDisabled
      javaScriptCanOpenWindowsAutomatically={false}
      webviewDebuggingEnabled={false}
    />
  )
}

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: 'transparent' } })
