// Tells people what has happened while no page is open.

addEventListener('push', event => {
  const { id, text, link } = event.data.json()
  event.waitUntil(
    registration.showNotification('Tolvan', {
      body: text,
      tag: id,
      icon: '/img/logo.png',
      data: link ?? '/notifications',
    }),
  )
})

// A page of its own: in one that is open, somebody may be typing.
addEventListener('notificationclick', event => {
  event.notification.close()
  event.waitUntil(clients.openWindow(event.notification.data))
})
